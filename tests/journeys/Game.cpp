#include "tests/journeys/Game.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <stdexcept>
#include <thread>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Clock.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Text.h"
#include "engine/input/Input.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "game/app/StartGame.h"
#include "game/framework/assets/Download.h"
#include "game/framework/base/BaseLogger.h"
#include "game/framework/time/FM.h"
#include "game/net/LocalServer.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/rules/run/BaseMapData.h"
#include "tests/journeys/MatchPace.h"

using engine::Input;
using engine::Object;
using engine::Vec2;

namespace {

constexpr double frame = 1.0 / 60;

std::string TestName() {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    std::string name = test ? std::string(test->test_suite_name()) + "." + test->name() : "journey";
    std::replace(name.begin(), name.end(), '/', '-');
    return name;
}

std::string WithoutMarkup(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        size_t end = text[i] == '<' ? text.find('>', i) : std::string::npos;
        if (end != std::string::npos)
            i = end;
        else
            plain += text[i];
    }
    return plain;
}

void Save(engine::Engine& engine, const std::string& name) {
    std::filesystem::create_directories("pictures");
    engine::SavePng(engine.renderer()->ReadPicture(), "pictures/" + name + ".png");
}

// What a player sees of that name, or with that text, in drawing order.
std::vector<Object*> Visible(engine::Engine& engine, const std::string& what) {
    std::vector<Object*> found;
    const Vec2 half = engine.canvas() / 2;
    engine.scene().root().Walk(
        [&](Object& object) {
            if (object.alpha() <= 0.01f) return false;
            const auto* text = object.Get<engine::Text>();
            if (object.name != what && !(text && WithoutMarkup(text->text()) == what)) return true;
            const Vec2 middle = object.ToWorld(object.rect().Center());
            if (std::abs(middle.x) <= half.x && std::abs(middle.y) <= half.y) found.push_back(&object);
            return true;
        },
        false);
    return found;
}

// Whether `one` is drawn after `other`.
bool IsInFront(Object& root, const Object& one, const Object& other) {
    if (one.worldOrder() != other.worldOrder()) return one.worldOrder() > other.worldOrder();
    const Object* last = nullptr;
    root.Walk([&](Object& object) {
        if (&object == &one || &object == &other) last = &object;
    });
    return last == &one;
}

// Puts the game and its server where it is noon: what a new day brings would come between two steps of a journey.
void UseNoon() {
    constexpr std::int64_t hourMs = 3'600'000;
    const std::int64_t hour = engine::Clock::UnixMs() / hourMs % 24;
    setenv("TZ", ("NOON" + std::to_string(hour - 12)).c_str(), 1);  // so far it lies in the west
    tzset();
}

// Waits for an answer in every frame, since a second of the game passes here in a moment.
class PatientHttp : public engine::HttpClient {
  public:
    int Send(engine::HttpRequest request, Done done) override {
        ++open_;
        return client_->Send(std::move(request),
                             [this, url = request.url, done = std::move(done)](const engine::HttpResponse& response) {
                                 --open_;
                                 ++answered_;
                                 engine::HttpResponse changed = response;
                                 // The server's clock goes with the game's, although a minute of it passes here in a
                                 // moment.
                                 changed.date = engine::Clock::UnixMs() / 1000;
                                 if (Game::onAnswer) Game::onAnswer(url, changed);
                                 const int lateMs = Game::lateness ? Game::lateness(url) : 0;
                                 if (lateMs == 0) return done(changed);
                                 duskvale::FM::Delay(lateMs, {late_, [done, changed] { done(changed); }});
                             });
    }
    void Cancel(int id) override {
        open_ = 0;
        late_.Renew();
        client_->Cancel(id);
    }
    void Poll() override {
        constexpr int patienceMs = 2000;
        const int before = answered_;
        client_->Poll();
        for (int i = 0; open_ > 0 && answered_ == before && i < patienceMs; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            client_->Poll();
        }
    }

  private:
    std::unique_ptr<engine::HttpClient> client_ = engine::MakeHttpClient();
    int open_ = 0, answered_ = 0;
    duskvale::Lifetime late_;
};

}  // namespace

Game::Game(int width, int height) : folder_("journey-saves/" + TestName()) {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
    Watch();
    StartServer();
    Start(width, height);
}

Game::Game(std::string folder) : folder_(std::move(folder)) {
    Watch();
    Start(750, 1334);
}

Game::Game(std::string folder, std::string server) : folder_(std::move(folder)), foreignServer_(std::move(server)) {
    Watch();
    Start(750, 1334);
}

void Game::Watch() {
    UseNoon();
    engine::Clock::Hold(engine::Clock::UnixMs());
    duskvale::BaseLogger::watch = [this](const std::string& text, engine::LogKind kind) {
        if (kind != engine::LogKind::Error && kind != engine::LogKind::Exception) return;
        const bool isExpected = std::any_of(expected_.begin(), expected_.end(), [&text](const std::string& error) {
            return text.find(error) != std::string::npos;
        });
        if (!isExpected) ADD_FAILURE() << "the game's log has an error: " << text;
    };
}

Game::~Game() {
    End();
    duskvale::BaseLogger::watch = nullptr;
    engine::Clock::Reset();
}

void Game::StartServer() {
    if (server_) return server_->KeepAlive();
    const std::string folder = folder_ + "/";
    server_ = std::make_unique<duskvale::LocalServer>(duskvale::LocalServer::Files{
        "./duskvale-server", folder + "players.db", serverTables, serverRules, folder + "server.log"});
}

std::string Game::ServerAddress() const {
    return server_ ? server_->Address() : foreignServer_;
}

void Game::ServeItself() {
    server_ = nullptr;
}

void Game::Expect(std::string error) {
    expected_.push_back(std::move(error));
}

void Game::Resize(int width, int height) {
    engine_->Resize(width, height);
    Step();
}

void Game::StopServer() {
    Expect("发送出现异常");  // a request that could not be sent
    Expect("download: ");    // a picture that did not come, and its address
    Expect("/server/pictures/");
    server_->Stop();
}

void Game::Start(int width, int height) {
    engine::Engine::Options options;
    options.output = engine::Engine::Output::Offscreen;
    options.width = width;
    options.height = height;
    options.contentFolder = contentFolder_;
    options.dataFolder = folder_;
    options.sound = false;
    engine_ = std::make_unique<engine::Engine>(options);
    game_ = std::make_unique<duskvale::RunningGame>(
        *engine_, duskvale::StartOptions{ServerAddress(), std::make_unique<PatientHttp>()});
    Step();
}

void Game::Restart(const std::function<void()>& meanwhile) {
    const auto [width, height] = std::pair(engine_->options().width, engine_->options().height);
    End();
    if (meanwhile) meanwhile();
    Start(width, height);
}

void Game::Restart(const std::string& contentFolder) {
    contentFolder_ = contentFolder;
    Restart();
}

void Game::End() {
    if (!engine_) return;
    engine_->Quit();
    game_ = nullptr;
    engine_ = nullptr;
}

void Game::Step() {
    // Files are read and pictures fetched at the device's own speed.
    if (engine_->assets().IsLoading() || duskvale::ListDownload::IsLoading())
        std::this_thread::sleep_for(std::chrono::milliseconds(15));
    // So is what comes over the connection of live matches, and their server has a clock of its own.
    const bool isMatch = duskvale::PvpManagement::IsMatching() || duskvale::BaseMapData::InMatch();
    if (duskvale::PvpManagement::IsConnecting() || duskvale::PvpManagement::IsConnected())
        std::this_thread::sleep_for(std::chrono::milliseconds(isMatch ? matchFrameMs : 1));
    clock_ += frame * 1000;
    const auto whole = static_cast<std::int64_t>(clock_);
    clock_ -= static_cast<double>(whole);
    engine::Clock::Advance(whole);
    engine_->Frame(frame, false);
}

void Game::Fail(const std::string& why) const {
    engine_->Frame(0);
    Save(*engine_, TestName() + "-failed");
    throw std::runtime_error(why + " (see pictures/" + TestName() + "-failed.png)");
}

Vec2 Game::ToScreen(Vec2 place) const {
    const Vec2 canvas = engine_->canvas();
    return Vec2{place.x / canvas.x + 0.5f, place.y / canvas.y + 0.5f} * engine_->screen();
}

Object& Game::Find(const std::string& what) const {
    auto found = Visible(*engine_, what);
    if (found.empty()) Fail("nothing called \"" + what + "\" can be seen");
    return *found.front();
}

Vec2 Game::PlaceOf(const std::string& what) const {
    const Object& object = Find(what);
    return object.ToWorld(object.rect().Center());
}

void Game::Tap(const std::string& what) {
    // What lies over it, or nothing.
    const auto cover = [&]() -> std::string {
        const Object& object = Find(what);
        const engine::Graphic* hit = Input::Hit(engine_->scene(), PlaceOf(what));
        // What takes the touch may lie behind a text, or be a part of it or of its button.
        const bool isCovered = hit && IsInFront(engine_->scene().root(), hit->object(), object) &&
                               !hit->object().IsBelow(*object.parent());
        return isCovered ? hit->object().name : "";
    };
    // A player is patient while something loads.
    if (cover() == "UIWait") WaitUntil([&] { return cover() != "UIWait"; }, "the end of the loading");
    if (const std::string name = cover(); !name.empty()) Fail("\"" + what + "\" is covered by \"" + name + "\"");
    TapAt(PlaceOf(what));
}

void Game::TapWithoutAnswer(const std::string& what, const std::string& request) {
    Expect("发送出现异常");
    onAnswer = [&request](const std::string& url, engine::HttpResponse& answer) {
        if (url.find(request) != std::string::npos) answer = {};
    };
    Tap(what);
    WaitFor("网络连接失败，请检查网络");
    onAnswer = nullptr;
}

void Game::TapAt(Vec2 place) {
    engine_->input().Post({Input::Kind::Down, ToScreen(place)});
    Wait(0.05);
    engine_->input().Post({Input::Kind::Up, ToScreen(place)});
    Wait(0.05);
}

void Game::Hold(const std::string& what, double seconds) {
    const Vec2 place = ToScreen(PlaceOf(what));
    engine_->input().Post({Input::Kind::Down, place});
    Wait(seconds);
    engine_->input().Post({Input::Kind::Up, place});
    Step();
}

void Game::Drag(const std::string& what, const std::string& onto, double seconds) {
    Swipe(PlaceOf(what), PlaceOf(onto), seconds);
}

void Game::Swipe(Vec2 from, Vec2 to, double seconds) {
    engine_->input().Post({Input::Kind::Down, ToScreen(from)});
    Step();
    const int steps = std::max(1, static_cast<int>(seconds / frame));
    for (int i = 1; i <= steps; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(steps);
        engine_->input().Post({Input::Kind::Move, ToScreen(from + (to - from) * part)});
        Step();
    }
    engine_->input().Post({Input::Kind::Up, ToScreen(to)});
    Step();
}

void Game::Type(const std::string& text) {
    if (!engine_->input().keyboardFocus) Fail("no field takes the text \"" + text + "\"");
    engine_->input().Post({Input::Kind::Text, {}, text});
    Step();
}

void Game::Press(const std::string& key) {
    engine_->input().Post({Input::Kind::Key, {}, key});
    Step();
}

void Game::Back() {
    if (engine_->onBack) engine_->onBack();
    Step();
}

void Game::Wait(double seconds) {
    for (double passed = 0; passed < seconds - frame / 2; passed += frame) Step();
}

void Game::WaitUntil(const std::function<bool()>& happened, const std::string& description, double atMost) {
    for (double passed = 0; !happened(); passed += frame) {
        if (passed > atMost) Fail("waited in vain for " + description);
        Step();
    }
}

void Game::WaitFor(const std::string& what, double atMost) {
    WaitUntil([&] { return Shows(what); }, "\"" + what + "\"", atMost);
}

void Game::WaitUntilGone(const std::string& what, double atMost) {
    WaitUntil([&] { return !Shows(what); }, "\"" + what + "\" to go", atMost);
}

bool Game::Shows(const std::string& what) const {
    return Count(what) > 0;
}

int Game::Count(const std::string& what) const {
    return static_cast<int>(Visible(*engine_, what).size());
}

std::string Game::Read(const std::string& what) const {
    std::string all;
    for (engine::Text* text : Find(what).GetAllBelow<engine::Text>(false)) {
        if (text->text().empty()) continue;
        if (!all.empty()) all += ' ';
        all += WithoutMarkup(text->text());
    }
    return all;
}

void Game::Picture(const std::string& name) {
    engine_->Frame(0);
    // None needs more than 40. What moves about in a picture makes a few more or less each time.
    EXPECT_LE(engine_->renderer()->lastFrame.drawCalls, 45) << "in " << name;
    Save(*engine_, name);
}
