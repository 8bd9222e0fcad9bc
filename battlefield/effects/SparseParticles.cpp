/*
 * Starts a particle effect when its component is enabled, but only if no registered one with the
 * same sprite is nearer than a set distance. The register is one list for all such components.
 */
#include "battlefield/effects/SparseParticles.h"

#include <algorithm>
#include <vector>

#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SparseParticles, Apart)

namespace {

std::vector<Ref<ParticleSystem>> playing;
const ResetHook reset([] { playing.clear(); });

}  // namespace

void SparseParticles::OnEnabled() {
    const auto particles = Owner()->GetComponent<ParticleSystem>();
    // Null entries have to go first, because the check below dereferences each one.
    std::erase(playing, nullptr);
    const Vec3 place = Owner()->Position();
    const bool isCrowded = std::ranges::any_of(playing, [&](const auto& other) {
        return other->Sprite == particles->Sprite &&
               Vec2::Of(other->Owner()->Position() - place).Length() < Apart;
    });
    if (isCrowded) return;
    playing.push_back(particles);
    particles->Play();
}

// One that was held back isn't in the list, so nothing is erased then.
void SparseParticles::OnDisabled() { std::erase(playing, Owner()->GetComponent<ParticleSystem>()); }

}  // namespace ombrik
