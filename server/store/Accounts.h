#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "server/store/PhoneCodes.h"

namespace duskvale::server {

class Database;

// Who may play: accounts, their sessions, and the answers that a repeated request gets again.
// Passwords and tokens are kept as digests only.
class Accounts {
  public:
    explicit Accounts(Database& database);

    // The account of a platform user. The first login sets the session id that every later one must show.
    // Nothing when it shows another.
    std::optional<int> Find(int channel, const std::string& platformUser, const std::string& sessionId);

    // The name of the account on its platform.
    std::string NameOf(int player) const;

    // The platform's account that logged in on a device last: for a login that tells nothing but the device.
    void RememberDevice(const std::string& device, int player);
    std::optional<int> OfDevice(const std::string& device) const;

    PhoneCodes codes;
    // The account of a phone. One without an account gets a new one.
    int OfPhone(const std::string& phoneNo);
    // False when either has another already.
    bool BindPhone(int player, const std::string& phoneNo);
    std::optional<int> HolderOf(const std::string& phoneNo) const;
    // Takes the phone from an account, and ends its logins: if only the phone led there, nobody could come back to what
    // he did there.
    void GiveUpPhone(int player);

    // A new token; the account's earlier tokens are superseded. `now` is in Unix milliseconds.
    std::string OpenSession(int player, std::int64_t now);

    enum class Session { Valid, Superseded, Unknown };
    struct Holder {
        Session session;
        int player;
    };
    Holder FindSession(const std::string& token) const;

    // The stored answer to a request that was sent before, for instance because its answer was lost on the way.
    std::optional<std::string> Answer(int player, const std::string& requestId) const;
    void KeepAnswer(int player, const std::string& requestId, const std::string& body);

  private:
    Database& database;
};

}  // namespace duskvale::server
