#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "server/Call.h"
#include "server/Chapters.h"
#include "server/store/Accounts.h"
#include "server/store/Player.h"

namespace duskvale::server {
namespace {

void SendCode(Call& call, int player, const std::string& phoneNo) {
    const bool isNumber = phoneNo.size() == 11 && phoneNo.find_first_not_of("0123456789") == std::string::npos;
    if (!isNumber) throw BadRequest("请输入正确的手机号");
    if (!call.accounts.codes.Send(player, phoneNo, call.now)) throw BadRequest("验证码已发送，请稍后再试");
    constexpr int success = 0;
    call.reply.Fail(Constants::ReceiveEventCode::CheckCodeSendSuc, success,
                    "验证码在服务器日志 server.log 里，可向管理员索取");
}

// Whether there is anything that its player would miss. Each start of a chapter's run leaves its mark there, which the
// other modes wait for. Lessons are nothing to miss, and who finds himself a newcomer skips the first one.
bool IsPlayed(const Player& player) {
    return !player.All(Block::Counters).empty() || !ChapterRecord(player, 1).nodes.empty();
}

}  // namespace

void Answer(Call& call, const Requests::LoginCode& request) {
    SendCode(call, PhoneCodes::toLogin, request.phoneNo);
}

void Answer(Call& call, const Requests::BindCode& request) {
    SendCode(call, call.player->Id(), request.phoneNo);
}

void Answer(Call& call, const Requests::BindPhoneNo& request) {
    const std::string refusal = call.accounts.codes.Refusal(call.player->Id(), request.phoneNo, request.code, call.now);
    if (!refusal.empty()) throw BadRequest(refusal);
    // Who took his new device first, to log in by phone or to bind it, gave it to an empty account.
    const std::optional<int> other = call.accounts.HolderOf(request.phoneNo);
    if (other && other != call.player->Id()) {
        Player holder(call.database, *other);
        if (!IsPlayed(holder)) {
            call.accounts.GiveUpPhone(*other);
            holder.Set(Block::User, "phoneNo", "");
            holder.Save();
        }
    }
    if (!call.accounts.BindPhone(call.player->Id(), request.phoneNo)) throw BadRequest("手机号或账号已有绑定");
    call.player->Set(Block::User, "phoneNo", request.phoneNo);
    call.player->SendChanges(call.reply);
}

// The game lets anybody play at any age; what a platform finds out stays with it.
void Answer(Call&, const Requests::PostAge&) {}

}  // namespace duskvale::server
