/*
 * Checks which textures the cache gives up when frames pass in which nobody asks for them.
 */
#include "platform/draw/TextureCache.h"

#include <gmock/gmock.h>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Rasterizer.h"

namespace ombrik {
namespace {

TEST(TextureCacheTest, AfterAMinuteWithoutUseOnlyTheLastSizeOfAPictureStays) {
    Display::Open({.Width = 1, .Height = 1, .IsHeadless = true});
    // Returns a weak pointer, so that the test itself does not keep the texture alive.
    const auto textureOf = [](const TextureCache::Key& key, int size) {
        TextureCache::BeginFrame();
        return std::weak_ptr(TextureCache::Get(key, size, size, [=] { return Bitmap(size, size); }).Texture);
    };
    const TextureCache::Key coin{.Owner = 1}, countdown{.Owner = 2, .Text = u"12:59"};
    const auto text = textureOf(countdown, 10);
    const auto small = textureOf(coin, 10), large = textureOf(coin, 30);
    // Two minutes at 60 frames a second. The larger coin was asked for last, so it alone survives.
    for (int frame = 0; frame < 2 * 3600; ++frame) TextureCache::BeginFrame();
    EXPECT_TRUE(text.expired());
    EXPECT_TRUE(small.expired());
    EXPECT_FALSE(large.expired());
    Display::Close();
}

}  // namespace
}  // namespace ombrik
