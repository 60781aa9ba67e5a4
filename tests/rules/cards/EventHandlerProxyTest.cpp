#include "game/rules/run/EventHandlerProxy.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

struct Bell {
    static constexpr const char* Name = "bell";
};

class EventHandlerProxyTest : public RulesTest {
  protected:
    void Send(int count = 1) {
        for (int i = 0; i < count; ++i) EM::Send(Bell{});
    }
    int calls = 0;
    EventHandlerProxy<Bell> proxy{[this](const CardPtr&) { ++calls; }, false};
};

TEST_F(EventHandlerProxyTest, OnlyCardsOfTheRunAreCalled) {
    const MonsterPtr stays = AddMonster({0, 0}), goes = AddMonster({0, 1});
    for (const MonsterPtr& card : {stays, goes, stays}) proxy.AddCard(card);
    Send();
    EXPECT_EQ(calls, 2);
    run->RemoveCard(goes);
    Send();
    EXPECT_EQ(calls, 3);
    EM::Send(Bell::Name);
    EXPECT_EQ(calls, 4) << "lessons send events by their name alone";
}

TEST_F(EventHandlerProxyTest, AnEmptyProxyGivesUpAndComesBack) {
    const MonsterPtr card = AddMonster({0, 0});
    std::vector<int> callsBefore;
    EventHandlerProxy<Bell> second{[&](const CardPtr&) { callsBefore.push_back(calls); }, false};
    proxy.AddCard(card);
    second.AddCard(card);
    proxy.RemoveCard(card);
    Send(4);
    proxy.AddCard(card);
    Send();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(callsBefore.back(), 1) << "it still comes first";
    proxy.RemoveCard(card);
    Send(5);
    proxy.AddCard(card);
    Send();
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(callsBefore.back(), 1) << "it has come anew";
}

TEST_F(EventHandlerProxyTest, EachRunHasAnOrderOfItsOwn) {
    std::string order;
    EventHandlerProxy<Bell> a{[&](const CardPtr&) { order += 'a'; }, false};
    EventHandlerProxy<Bell> b{[&](const CardPtr&) { order += 'b'; }, false};
    const MonsterPtr card = AddMonster({0, 0});
    a.AddCard(card);
    b.AddCard(card);
    Send();
    Session::EndRun();
    Send();
    EXPECT_EQ(order, "ab");
    b.AddCard(card);
    a.AddCard(card);
    Send();
    EXPECT_EQ(order, "abba");
}

}  // namespace
}  // namespace duskvale
