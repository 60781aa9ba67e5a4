#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace duskvale {

// Somebody on the network who knows the time. Whom to ask stands in content/texts/netTime.txt: any number of "page:",
// and one "seconds:" and "milliseconds:" for the interfaces below. Nobody is asked unless TimeUtil::Init is called.
class INetTime {
  public:
    // Gets Unix milliseconds, or 0 when there is no answer, in a later tick.
    using Done = std::function<void(std::int64_t time)>;

    virtual ~INetTime() = default;
    virtual void GetNowTime(Done done) const = 0;
};

// Reads the clock of ordinary web servers: asks three of them and takes what comes first.
class HeaderNetTime : public INetTime {
  public:
    static std::vector<std::string> WebUrl();
    void GetNowTime(Done done) const override;
};

// A script of a video service that sets an object whose "t" are seconds.
class QQNetTime : public INetTime {
  public:
    void GetNowTime(Done done) const override;
};

// An interface of a shop whose "data" has a "t" in milliseconds.
class TaoBaoNetTime : public INetTime {
  public:
    void GetNowTime(Done done) const override;
};

}  // namespace duskvale
