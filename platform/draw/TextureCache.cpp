/*
 * Keeps rasterized pictures by key, several sizes of each, so that drawing seldom has to make one.
 * Get returns an exact size, or a near one while the wanted size keeps changing, and makes a new
 * one otherwise. BeginFrame advances the clock by which uses are dated and throws out old entries.
 * The table, the byte count and the frame number are shared by the whole program without a lock,
 * and the byte count must change together with the entries.
 */
#include "platform/draw/TextureCache.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Rasterizer.h"

namespace ombrik {

namespace {

struct KeyHash {
    std::size_t operator()(const TextureCache::Key& key) const {
        // The cast to 32 bits keeps a negative Form from spreading into the bits of the owner.
        const std::size_t number = std::size_t(key.Owner) << 32 | std::uint32_t(key.Form);
        return std::hash<std::size_t>()(number) * 31 + std::hash<std::u16string>()(key.Text);
    }
};

struct Entry {
    TextureCache::Found Found;
    int LastUse = 0;
};

// One picture in the sizes in which it was lately drawn.
struct Picture {
    std::vector<Entry> Entries;
    // The last size that was answered with a picture of another size, and the frame in which that
    // happened.
    int WantedWidth = 0;
    int WantedHeight = 0;
    int WantedInFrame = 0;
};

constexpr std::size_t RoomInBytes = 192u << 20;

std::unordered_map<TextureCache::Key, Picture, KeyHash> pictures;
std::size_t usedBytes = 0;
int frame = 0;

std::size_t SizeInBytes(const Texture& texture) {
    return std::size_t(texture.Width()) * std::size_t(texture.Height()) * 4;
}

// How far one size is from the other, as a factor of at least 1.
float Distance(const TextureCache::Found& found, int width, int height) {
    const auto factor = [](int a, int b) {
        return float(std::max(a, b)) / float(std::max(std::min(a, b), 1));
    };
    // The worse side counts: 100 by 100 is 1.5 away from 150 by 100. The lower bound of 1 in the
    // divisor avoids dividing by zero.
    return std::max(factor(found.Width, width), factor(found.Height, height));
}

void Erase(auto isMeant) {
    for (auto& [key, picture] : pictures) {
        int lastUse = 0;
        for (const Entry& entry : picture.Entries) lastUse = std::max(lastUse, entry.LastUse);
        std::erase_if(picture.Entries, [&](const Entry& entry) {
            // The flag passed on is true only for pictures without text, and there for the entry
            // used last.
            if (!isMeant(entry, key.Text.empty() && entry.LastUse == lastUse)) return false;
            usedBytes -= SizeInBytes(*entry.Found.Texture);
            return true;
        });
    }
    std::erase_if(pictures, [](const auto& each) { return each.second.Entries.empty(); });
}

}  // namespace

TextureCache::Found TextureCache::Get(const Key& key, int width, int height,
                                      const std::function<Bitmap()>& make) {
    Picture& picture = pictures[key];
    Entry* nearest = nullptr;
    for (Entry& entry : picture.Entries) {
        if (!nearest || Distance(entry.Found, width, height) < Distance(nearest->Found, width, height)) {
            nearest = &entry;
        }
    }
    if (nearest) {
        const float distance = Distance(nearest->Found, width, height);
        // The same inexact size was already wanted in an earlier frame, so it has stopped changing
        // and is worth a sharp picture. A size 1.2 times off is thus stretched in the first frame
        // and made in the next, while one that changes in each frame goes on using the old picture
        // up to a factor of 1.6.
        const bool isResting =
            picture.WantedWidth == width && picture.WantedHeight == height && picture.WantedInFrame < frame;
        if (distance == 1 || (distance < 1.6f && !isResting)) {
            nearest->LastUse = frame;
            if (distance != 1 && picture.WantedInFrame < frame) {
                picture.WantedWidth = width;
                picture.WantedHeight = height;
                picture.WantedInFrame = frame;
            }
            return nearest->Found;
        }
    }
    const Found made{Display::GetRasterizer().MakeTexture(make()), width, height};
    usedBytes += SizeInBytes(*made.Texture);
    picture.Entries.push_back({made, frame});
    return made;
}

void TextureCache::BeginFrame() {
    ++frame;
    // What moves is drawn in ever new sizes, and countdowns draw new texts every second. After a minute without use only the
    // last size of a picture stays.
    constexpr int minute = 3600;
    if (frame % minute == 0) {
        Erase([](const Entry& entry, bool isLastOfPicture) {
            return !isLastOfPicture && entry.LastUse < frame - minute;
        });
    }
    // Half of the room is cleared at once, oldest pictures first, so that this happens seldom.
    if (usedBytes < RoomInBytes) return;
    std::vector<int> uses;
    for (const auto& [key, picture] : pictures) {
        for (const Entry& entry : picture.Entries) uses.push_back(entry.LastUse);
    }
    // There is at least one entry here, since the bytes in use come from entries, so the middle
    // exists.
    const auto middle = uses.begin() + std::ptrdiff_t(uses.size() / 2);
    std::nth_element(uses.begin(), middle, uses.end());
    // Entries up to the median use go, but never those of the frame just ended, which are probably
    // needed again at once. If everything was used in it, nothing is erased and the cache stays
    // above its limit.
    const int oldestKept = std::min(*middle + 1, frame - 1);
    Erase([&](const Entry& entry, bool) { return entry.LastUse < oldestKept; });
}

void TextureCache::Clear() {
    pictures.clear();
    usedBytes = 0;
}

}  // namespace ombrik
