/*
 * Checks reading and writing of records whose Members is a template over its visitor, so that one
 * list of names serves both directions. Whole mixes plain members with lists, a map, nested
 * records and the Flag and IntText forms. The tests read loose input, write it back in one fixed
 * form, and look at the errors.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/base/Record.h"

using namespace engine;

namespace {

struct Part {
    int n = 7;
    template <class V>
    void Members(V& v) {
        v("n", n);
    }
};

struct Whole {
    int id = 3;
    float share = 0;
    bool yes = false;
    std::string text = "kept";
    std::vector<int> cell;
    std::vector<Part> parts;
    std::map<int, Part> byId;
    std::optional<int> maybe;
    template <class V>
    void Members(V& v) {
        v("id", id);
        v("share", share);
        v("yes", Flag{yes});
        v("text", text);
        v("cell", IntText{cell});
        v("parts", parts);
        v("byId", byId);
        v("maybe", maybe);
    }
};

TEST(Record, ReadsEveryFormAndKeepsDefaultsOfAbsentMembers) {
    // Null for text and the empty object in parts both leave the defaults, "kept" and 7. The
    // number in the text "12" is accepted, and the unknown key "other" is ignored.
    auto whole = FromJson<Whole>(Json::parse(
        R"({"id":"12","share":0.5,"yes":"1","cell":"3,x,5","parts":[{"n":1},{}],"byId":{"8":{"n":2}},"other":1,"text":null})"));
    EXPECT_EQ(whole.id, 12);
    EXPECT_EQ(whole.share, 0.5f);
    EXPECT_TRUE(whole.yes);
    EXPECT_EQ(whole.text, "kept");
    EXPECT_EQ(whole.cell, (std::vector<int>{3, 0, 5}));
    EXPECT_EQ(whole.parts.at(1).n, 7);
    EXPECT_EQ(whole.byId.at(8).n, 2);
    EXPECT_FALSE(whole.maybe);
}

TEST(Record, WritesWhatItReadsBack) {
    Whole whole;
    whole.yes = true;
    whole.cell = {1, 2};
    whole.byId[4].n = 9;
    // A zero is still a value, so it is written; an empty optional would have no key.
    whole.maybe = 0;
    const Json json = ToJson(whole);
    EXPECT_EQ(json.dump(),
              R"({"id":3,"share":0.0,"yes":1,"text":"kept","cell":"1,2","parts":[],"byId":{"4":{"n":9}},"maybe":0})");
    EXPECT_EQ(ToJson(FromJson<Whole>(json)), json);
}

TEST(Record, OnlyTheNumberOrTextOneIsYes) {
    for (const char* value : {"true", "2", "\"yes\"", "0", "null"})
        EXPECT_FALSE(FromJson<Whole>(Json::parse(std::string("{\"yes\":") + value + "}")).yes) << value;
}

TEST(Record, NamesTheMemberThatDoesNotFit) {
    // 3000000000 is beyond the largest int, 2147483647. The third character of each text, 'i' or
    // 'p', tells which member is at fault, and the message has to begin with that name.
    for (const char* bad : {R"({"id":2.5})", R"({"id":"x"})", R"({"id":3000000000})", R"({"parts":3})"}) {
        try {
            FromJson<Whole>(Json::parse(bad));
            ADD_FAILURE() << bad;
        } catch (const std::invalid_argument& e) {
            EXPECT_EQ(std::string(e.what()).find(bad[2] == 'i' ? "id: " : "parts: "), 0u) << e.what();
        }
    }
}

}  // namespace
