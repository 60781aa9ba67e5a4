#pragma once
#include <string>

namespace duskvale {

// What the real-name window does: a login that the player may ask for once he has stated who he is and agreed to the
// privacy policy. Name and identity number are not sent anywhere.
class TrueNameLogin {
  public:
    // False when something is missing and nothing was sent.
    static bool Login(bool hasAgreed, const std::string& name, const std::string& identity);
};

}  // namespace duskvale
