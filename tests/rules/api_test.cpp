#include "rules/Api.hpp"

#include <gmock/gmock.h>

#include <set>

using namespace testing;

TEST(Api, EveryOperationHasItsOwnNameAndPath)
{
    std::set<std::string_view> names, paths;
    for (const api::Operation* operation : api::all) {
        EXPECT_TRUE(names.insert(operation->name).second) << operation->name;
        EXPECT_TRUE(paths.insert(operation->path).second) << operation->path;
        EXPECT_THAT(operation->path, AllOf(StartsWith("/"), EndsWith(".php")));
    }
    EXPECT_EQ(names.size(), 129u);
}
