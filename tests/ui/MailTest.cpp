#include <gtest/gtest.h>

#include "game/framework/time/TimeUtil.h"
#include "game/ui/mail/MailManager.h"

using namespace duskvale;

namespace {

MailManager::Mail Letter(int id, int status, int hoursAgo, bool hasGift) {
    auto mail = std::make_shared<MailInfo>();
    mail->id = id;
    mail->status = status;
    mail->createTime = TimeUtil::NetTimeToLocalDateTime(TimeUtil::GetNowTime() - hoursAgo * std::int64_t{3'600'000});
    if (hasGift) mail->SetGoods({RewardItemVo()});
    return mail;
}

}  // namespace

TEST(Mail, UnreadLettersLeadThenWaitingGifts) {
    using enum MailInfo::Status;
    MailManager::ReceiveMailList({Letter(1, Done, 1, true), Letter(2, Done, 1, false), Letter(3, Read, 500, true),
                                  Letter(4, Unread, 90, false), Letter(5, Unread, 2, false),
                                  Letter(6, Unread, 900, true)});
    std::string order;
    for (const auto& mail : *MailManager::GetList()) order += std::to_string(mail->id);
    EXPECT_EQ(order, "654312");
    EXPECT_TRUE(MailManager::GetReadState());
    MailManager::ReceiveMailList({Letter(1, Done, 1, true), Letter(2, Read, 1, false)});
    EXPECT_FALSE(MailManager::GetReadState());
    MailManager::ReceiveMailList({Letter(3, Read, 1, true)});
    EXPECT_TRUE(MailManager::GetReadState()) << "its gift waits";
}
