#include "game/rules/run/EventHandlerProxy.h"
#include "tests/rules/Run.h"

namespace duskvale {
namespace {

struct Bell {
    static constexpr const char* Name = "bell";
    bool isLoud = true;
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
    proxy.paramCheck = [](const Bell& bell) { return !bell.isLoud; };
    Send();
    EXPECT_EQ(calls, 4);
}

TEST_F(EventHandlerProxyTest, AnEmptyProxyGivesUpAndComesBack) {
    int heard = 0;
    proxy.paramCheck = [&](const Bell&) { return ++heard > 0; };
    const MonsterPtr card = AddMonster({0, 0});
    proxy.AddCard(card);
    proxy.RemoveCard(card);
    Send(4);
    proxy.AddCard(card);
    Send();
    proxy.RemoveCard(card);
    Send(9);
    proxy.AddCard(card);
    Send();
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(heard, 2);
}

}  // namespace
}  // namespace duskvale
