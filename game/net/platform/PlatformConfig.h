#pragma once
#include <map>
#include <optional>
#include <string>

namespace duskvale {

// What differs between the distribution channels of the game. Comes enciphered in the text asset "Platform".
class PlatformConfig {
  public:
    enum Channel { TapTap = 1, XiaoMi = 2, Tavik = 3, WeChat = 4, Channel4399 = 5, IOS = 6 };

    // 16 ASCII characters; a setting of the build.
    static std::string keyText;

    // Reads the resource once. Without a readable one the game runs as the maker's own channel.
    static const PlatformConfig& Load();

    int ChannelId() const { return _channelId; }
    // Whether a phone number can be bound to the account.
    bool CanAccount() const { return _canAccount; }
    bool ShowContractUs() const { return _showContractUs; }
    std::optional<std::string> GetString(const std::string& key) const;

    // Between the stored text and "channel|account|contact|{...}". Nothing for an empty text; Decrypt throws for a
    // damaged one.
    static std::optional<std::string> Decrypt(const std::string& stored);
    static std::optional<std::string> Encrypt(const std::string& plain);

  private:
    void Read(const std::string& stored);

    int _channelId = Tavik;
    bool _canAccount = false;
    bool _showContractUs = false;
    std::map<std::string, std::string> _paramData;
};

}  // namespace duskvale
