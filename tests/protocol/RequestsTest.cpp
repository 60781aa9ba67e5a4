/*
 * Writes requests as text and reads them back, expecting the same text again, so that both
 * directions agree. The texts are spelled out here, which pins the form on the wire: nothing, a
 * bare value, an array or an object. Further tests feed text that must be refused, and go through
 * the registered requests to see that each can be found by its name.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/base/Json.h"
#include "game/protocol/RequestText.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

using engine::Json;

// Writes a request, and reads it back as the server does.
template <class Request>
void ExpectText(const Request& request, const std::string& text) {
    SCOPED_TRACE(Request::at.name);
    EXPECT_EQ(WriteRequest(request), text);
    const Json sent = Request::at.method == HttpEventConfig::Get && !text.empty() ? Json::parse(text) : Json::object();
    Json query = Json::object();
    // Strings go into the query bare and other values as their JSON text, so a 3 becomes "3", and
    // reading must turn it back into a number.
    for (const auto& [key, value] : sent.items()) query[key] = value.is_string() ? std::string(value) : value.dump();
    EXPECT_EQ(WriteRequest(ReadRequest<Request>(text, query)), text);
}

TEST(RequestsTest, EachFormOfContentIsWrittenAndRead) {
    using namespace Requests;
    ExpectText(GetHunHuo{}, "");
    ExpectText(RoleUpgrade{12}, "12");
    ExpectText(GuideComplete{std::int64_t{1} << 40}, "1099511627776");
    ExpectText(UpdateNickname{"3_17"}, "3_17");
    ExpectText(CardUpgrade{10, 2}, "[10,2]");
    ExpectText(GetMailGoods{{4, 5}}, "[4,5]");
    ExpectText(ChapterNodeReward{1, 2, 0}, R"({"chapter":1,"node":2,"difficult":0})");
    ExpectText(EditCardSet{{-1, "a", {1, 2}, 0, 1}},
               R"({"id":-1,"setName":"a","cardId":[1,2],"isShow":0,"isUsing":1})");
    LoginVo login;
    login.account = "13800000000";
    ExpectText(Login{login},
               R"({"channelId":0,"channelUserId":null,"loginType":0,"userId":null,"account":"13800000000",)"
               R"("phoneNo":null,"code":null,"deviceId":null,"versionCode":0,"sId":null,"zoneId":0})");
    ExpectText(GetMallData{3, 1}, R"({"version":3,"mallType":1})");
    // An empty subType is left out of the text, unlike the empty fields of a login, which are
    // written as null.
    ExpectText(GetRankData{{{1, {}, 0, 9}, {4, 2, 0, 3}}},
               R"([{"rankType":1,"start":0,"end":9,"self":1},{"rankType":4,"subType":2,"start":0,"end":3,"self":1}])");
}

TEST(RequestsTest, WhatDoesNotFitIsRefused) {
    const Json none = Json::object();
    // The last text is a whole number, but beyond 32 bits.
    for (const char* text : {"", "[", "{}", "\"a\"", "1.5", "99999999999"}) {
        EXPECT_ANY_THROW(ReadRequest<Requests::RoleUpgrade>(text, none)) << text;
    }
    for (const char* text : {"[7]", "[7,1,2]", "7"}) {
        EXPECT_ANY_THROW(ReadRequest<Requests::CardUpgrade>(text, none)) << text;
    }
    EXPECT_ANY_THROW(ReadRequest<Requests::GameStart>("[]", none));
}

TEST(RequestsTest, NamesAndWaysAreTheirOwn) {
    std::set<std::string> names, ways, open;
    for (const HttpEventConfig* at : HttpEventConfig::All()) {
        EXPECT_EQ(HttpEventConfig::Find(at->name), at);
        // The method's number is put before the path, so one path may serve two methods, but no
        // pair may repeat.
        EXPECT_TRUE(ways.insert(std::to_string(at->method) + at->path).second) << at->path;
        names.insert(at->name);
        if (at->Is(HttpEventConfig::NoLogin)) open.insert(at->name);
    }
    EXPECT_FALSE(names.empty());
    EXPECT_EQ(open, (std::set<std::string>{"login", "loginAccount", "loginCode"}));
}

}  // namespace
}  // namespace duskvale
