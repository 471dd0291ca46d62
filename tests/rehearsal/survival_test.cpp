#include "rehearsal/Survival.hpp"

#include <gtest/gtest.h>

// For long: rehearse --kill
TEST(Survival, NothingIsLostOrDoneTwiceWhenClientsAndServerAreKilled)
{
    EXPECT_TRUE(survives(1, 5));
}
