#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "game/protocol/RequestText.h"

namespace duskvale {

struct GameOverReq;
struct LoginVo;

// Everything that the game asks of its server: Ask takes any request of Requests.h. The others look up, check or pack
// something first. Answers come later, as events that NetTables gives to their handlers.
class SendEventLogic {
  public:
    template <class Request>
    static void Ask(const Request& request) {
        Send(Request::at, WriteRequest(request));
    }

    // What every login tells about the device; the ways to log in add the rest.
    static LoginVo DeviceLogin();
    static void LoginServer();
    static void LoginGameServer(int zoneId);
    static void AccountLogin(const std::string& phoneNo, const std::string& code);
    // What is newer on the server than here, or everything.
    static void SyncPlayerData(bool whole = false);

    // The packed map of the run's numbers is made here from `gameData`.
    static void GameOver(GameOverReq report, const std::map<std::string, std::string>& gameData);
    static void AchieveComplete(int achieveId);
    static void CollectReward(const std::vector<int>& rewardIds);

    static void LoginCode(const std::string& phoneNo);
    static void BindCode(const std::string& phoneNo);
    static void BindPhoneNo(const std::string& phoneNo, const std::string& code);

    static void RefreshTaskData();
    static void GetMallData(int version, int mallType);
    // Whole triples: rank type (in endless lists: sub-type), first and last rank.
    static void GetRankData(const std::vector<int>& triples);
    static void GetEndlessRankData(const std::vector<int>& triples);
    static void AdReward(const std::string& busNo, int type, const std::map<std::string, std::string>& extra = {});

  private:
    static void Send(const HttpEventConfig& at, const std::string& text);
};

}  // namespace duskvale
