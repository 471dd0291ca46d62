/*
 * Checks the list of operations for clashes, and against the message types declared in the files
 * its requests come from.
 */
#include "rules/Api.hpp"

#include <gmock/gmock.h>

#include <set>

using namespace testing;

TEST(Api, EveryOperationHasItsOwnNameAndPath)
{
    std::set<std::string_view> names, paths;
    for (const api::Operation* operation : api::all) {
        // second is false for a name that is there already.
        EXPECT_TRUE(names.insert(operation->name).second) << operation->name;
        EXPECT_TRUE(paths.insert(operation->path).second) << operation->path;
        EXPECT_THAT(operation->path, AllOf(StartsWith("/"), EndsWith(".php")));
    }
}

// A request that no operation takes belongs to one that the list has forgotten.
TEST(Api, EveryRequestHasItsOperation)
{
    std::set<const google::protobuf::FileDescriptor*> files;
    std::set<std::string> taken, all;
    for (const api::Operation* operation : api::all) {
        files.insert(operation->request()->file());
        taken.insert(operation->request()->name());
    }
    // A message whose name ends in Request has to be taken if an operation uses its file. A file
    // that none uses isn't looked at.
    for (const auto* const file : files)
        for (int i = 0; i < file->message_type_count(); ++i)
            if (const auto& name = file->message_type(i)->name(); name.ends_with("Request"))
                all.insert(name);
    // Nothing in the game sends these.
    for (const char* const unused :
         {"BagCardDetailRequest", "DummyRequest", "PetSkillUnlockRequest", "PurchaseQueryRequest",
          "TavernRequest", "UserLoginRequest"})
        all.erase(unused);
    // Equal both ways: a name struck out above that an operation takes after all fails too.
    EXPECT_THAT(taken, ContainerEq(all));
}
