/*
 * Lays out rows of children with given preferred, minimum and flexible widths and compares the
 * widths they get. Each case builds its row from JSON in a fresh engine, rebuilds the layout
 * directly without stepping a frame, and reads the widths back in child order. A second test takes
 * widths that don't divide evenly and looks at the right edge of the last child.
 */
#include "framework/spare/ClampedSizeHorizontalLayout.h"

#include <gmock/gmock.h>

#include "platform/data/Format.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

TEST(ClampedSizeHorizontalLayoutTest, ChildrenShareTheRoomWithinTheirBounds) {
    struct Case {
        float Room;
        const char* Layout;
        const char* Children;  // each a LayoutElement
        std::vector<float> Widths;
    };
    const char* equal = R"({"preferredWidth": 100, "minWidth": 50, "flexibleWidth": 1})";
    const char* heavy = R"({"preferredWidth": 100, "minWidth": 50, "flexibleWidth": 3})";
    const char* fixed = R"({"preferredWidth": 100, "minWidth": 90})";
    const auto row = [](std::vector<std::string> children) {
        std::string all;
        for (const std::string& child : children)
            all += (all.empty() ? "" : ", ") + ("{\"rect\": \"10x10\", \"LayoutElement\": " + child + "}");
        return all;
    };
    // The cases keep only pointers into these strings, so they must be named variables that
    // outlive the loop.
    const std::string three = row({equal, equal, equal}), weighted = row({equal, heavy}),
                      stiff = row({fixed, fixed});
    for (const Case& each : {
             // The gaps take 20 of 250, and the remaining 230 is less than the preferred 300, so
             // all shrink alike.
             Case{250, R"("spacing": 10)", three.c_str(), {230 / 3.f, 230 / 3.f, 230 / 3.f}},
             Case{100, R"("spacing": 10)", three.c_str(), {50, 50, 50}},
             Case{400, R"("spacing": 0)", weighted.c_str(), {150, 250}},
             Case{400, R"("globalMaxChildWidth": 160)", weighted.c_str(), {160, 160}},
             Case{300, R"("globalMaxChildWidth": 160)", weighted.c_str(), {140, 160}},
             Case{300,
                  R"("globalMaxChildWidth": 160, "redistributeExtra": false)",
                  weighted.c_str(),
                  {125, 160}},
             Case{400, R"("spacing": 0)", stiff.c_str(), {100, 100}},
             Case{400, R"("expandWidth": true)", stiff.c_str(), {200, 200}},
             Case{400, R"("globalMinChildWidth": 130)", stiff.c_str(), {130, 130}},
         }) {
        Engine::Reset();
        const auto object = MakeObject(
            Format(R"({{"rect": "{0}x100", "ClampedSizeHorizontalLayout": {{{1}}}, "children": [{2}]}})",
                   each.Room, std::string(each.Layout), std::string(each.Children)));
        Layout::Rebuild(object->GetComponent<RectTransform>());
        std::vector<float> widths;
        for (const auto& child : object->Children())
            widths.push_back(child->GetComponent<RectTransform>()->Width());
        EXPECT_THAT(widths, testing::Pointwise(testing::FloatNear(0.01f), each.Widths)) << each.Layout;
    }
    Engine::Reset();
}

// Some widths leave a rest that is too small to be distributed.
TEST(ClampedSizeHorizontalLayoutTest, WhatIsLeftOverByRoundingStays) {
    Engine::Reset();
    std::string children;
    for (const int width : {121, 107, 90, 91, 84, 112, 104, 125, 90})
        children +=
            Format(R"({0}{{"rect": "1x1", "LayoutElement": {{"preferredWidth": {1}, "flexibleWidth": 1}}}})",
                   std::string(children.empty() ? "" : ", "), width);
    const auto row = MakeObject(R"({"rect": "2576x100", "ClampedSizeHorizontalLayout": {}, "children": [)" +
                                children + "]}");
    // The preferred widths add up to 924, which leaves 1652 for nine children, or 183.555... each.
    // No float holds that exactly, so the shares needn't add up to the whole rest.
    Layout::Rebuild(row->GetComponent<RectTransform>());
    EXPECT_NEAR(RectTransform::Of(*row->Child(8))->OffsetMax().X, 2576, 0.01f);
}

}  // namespace
}  // namespace ombrik
