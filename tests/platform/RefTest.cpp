/*
 * Checks that a Ref does not follow its object's memory: once the owner is reset, even with a new
 * Thing made, the Ref reads as null and throws on access, yet still tells the id of the object it
 * had.
 */
#include "platform/core/Ref.h"

#include <gtest/gtest.h>

#include <memory>

namespace ombrik {
namespace {

class Thing : public Object {
public:
    const Type& GetType() const override { throw Error("not described"); }
    std::string Name() const override { return "thing"; }
    int Value = 7;
};

TEST(RefTest, ReadsAsNullAfterTheEndOfItsObjectEvenWhenANewOneTakesTheSlot) {
    auto first = std::make_unique<Thing>();
    Ref<Thing> ref = first.get();
    const int id = first->InstanceId();
    EXPECT_EQ(ref->Value, 7);

    first.reset();
    auto second = std::make_unique<Thing>();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(ref == nullptr);
    EXPECT_THROW(ref->Value = 1, NullReferenceError);
    EXPECT_EQ(ref.TargetId(), id);
    EXPECT_NE(second->InstanceId(), id);
}

}  // namespace
}  // namespace ombrik
