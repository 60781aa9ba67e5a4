#include <gtest/gtest.h>

#include <fstream>

#include "server/Catalogue.h"
#include "tests/rules/RunFixture.h"
#include "tools/balance/Journey.h"
#include "tools/balance/PlayedRun.h"

namespace duskvale::balance {
namespace {

TEST(Journey, LeadsNewcomersThroughTheirFirstNodesInADay) {
    const auto read = [](const char* name) {
        return engine::Json::parse(std::ifstream("content/" + std::string(name)));
    };
    RunWorld world;
    OpenBoard();
    const Journey journey = Travel(server::Catalogue(read("config.json"), read("server.json")), 1);
    ASSERT_EQ(journey.evenings.size(), 1u);
    EXPECT_GE(journey.evenings[0].won[0], 3);
}

}  // namespace
}  // namespace duskvale::balance
