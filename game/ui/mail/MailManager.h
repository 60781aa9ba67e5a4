#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/protocol/records/MailInfo.h"

namespace duskvale {

struct NetEventData;

// Something in the mail box has changed.
struct MailMsg {
    static constexpr const char* Name = "MailMsg";
};

// The player's mail box, as far as the server has told of it.
class MailManager {
  public:
    using Mail = std::shared_ptr<MailInfo>;
    using List = std::vector<Mail>;

    // None until the server has told it, which is asked then, and with `update` always.
    static const std::optional<List>& GetList(bool update = false);
    // None where the letter must be fetched; MailInfoPanel then opens by itself.
    static Mail GetMailInfo(int id);

    static void DelAllRead();
    static void RewardAll();
    // Something is unread or waits to be taken.
    static bool GetReadState();

    // The server's answers.
    static void MailList(const NetEventData& event);
    static void MailDetails(const NetEventData& event);
    static void MailRewardResult(const NetEventData& event);
    static void MailDelResult(const NetEventData& event);

    static void ReceiveMailList(List list);
    static void ReceiveMailInfo(const Mail& mail);
    static void ReceiveRewardComplete(const std::vector<int>& ids);
    static void ReceiveDelComplete(const std::vector<int>& ids);
};

}  // namespace duskvale
