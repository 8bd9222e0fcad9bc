/*
 * Reads trajectories from JSON and checks where a projectile that flies from the origin to x = 4
 * is at one time of its flight. Each case's content is wrapped into an object as `data`, read into
 * a new field and evaluated.
 */
#include "battlefield/projectiles/Trajectory.h"

#include <gtest/gtest.h>

#include "platform/data/Describe.h"

namespace ombrik {

TEST(TrajectoryTest, LeadsFromStartToEnd) {
    struct Case {
        const char* Content;
        float Time;
        Vec3 Place;
    };
    // Past time 1 the lerp stays at its end, while the jump goes on falling: 4 * 2 * 1.2 * (1 -
    // 1.2) = -1.92. An ease that is 0.5 throughout turns time 0 into the top of the jump.
    const Case cases[] = {
        {R"("LerpTrajectory")", 0.25f, {1, 0, 0}},
        {R"("LerpTrajectory")", 1.5f, {4, 0, 0}},
        {R"("BoomerangTrajectory")", 0.25f, {3, 0, 0}},
        {R"("BoomerangTrajectory")", 1, {0, 0, 0}},
        {R"({"JumpTrajectory": 2})", 0.5f, {2, 2, 0}},
        {R"({"JumpTrajectory": 2})", 1.2f, {4, -1.92f, 0}},
        {R"({"ZigZagTrajectory": {"force": 2, "yDisplacementCurve": [[0, 0, 1], [1, 1, 1]]}})",
         0.5f,
         {2, 1, 0}},
        {R"({"CurvedTrajectory": {"timeEasing": [[0, 1], [1, 1]], "xOffset": [[0, 3], [1, 3]]}})",
         0,
         {7, 0, 0}},
        {R"({"EasedTrajectory": {"ease": [[0, 0.5], [1, 0.5]], "trajectory": {"RandomTrajectory": [{"data": {"JumpTrajectory": 1}}]}}})",
         0,
         {2, 1, 0}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Content);
        TrajectoryField field;
        JsonReader({.Authored = true})
            .Read(field, Json::Parse(std::string(R"({"data": )") + each.Content + "}"));
        const Vec3 place = field.CreateTrajectory()->Evaluate({0, 0, 0}, {4, 0, 0}, each.Time);
        EXPECT_NEAR(Distance(place, each.Place), 0, 1e-4);
    }
}

}  // namespace ombrik
