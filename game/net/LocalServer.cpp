#include "game/net/LocalServer.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <stdexcept>
#include <vector>

extern char** environ;

namespace duskvale {
namespace {

constexpr const char* greeting = "listening on ";

// The next line that the server prints; nothing when it has ended.
std::string ReadLine(int pipe) {
    std::string line;
    for (char c; read(pipe, &c, 1) == 1 && c != '\n';) line += c;
    return line;
}

// A server whose messages cannot be kept works all the same. It begins the file anew when it has become long.
int OpenLog(const std::string& path) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
    return file >= 0 ? file : open("/dev/null", O_WRONLY | O_CLOEXEC);
}

}  // namespace

LocalServer::LocalServer(const Files& files) : files(files) {
    Start();
}

void LocalServer::Start() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("系统资源不足。请关闭其他程序后重试。");
    const int log = OpenLog(files.log);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&actions, log, STDERR_FILENO);

    std::vector<std::string> words = {files.program,
                                      "--database",
                                      files.database,
                                      "--tables",
                                      files.tables,
                                      "--rules",
                                      files.rules,
                                      "--port",
                                      port,
                                      "--end-with",
                                      std::to_string(getpid())};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const int failure = posix_spawn(&process, files.program.c_str(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    close(log);
    std::string line;
    std::string told;
    if (failure == 0) {
        while (!(line = ReadLine(ends[0])).empty() && line.rfind(greeting, 0) != 0) told += line;
    }
    close(ends[0]);
    if (line.empty()) {
        if (failure == 0) waitpid(process, nullptr, 0);
        process = 0;
        throw std::runtime_error(
            told.empty() ? "游戏服务器没有启动。请重试；如果仍然无法启动，请重新安装游戏，进度不会丢失。" : told);
    }
    notice = told;
    address = line.substr(std::strlen(greeting));
    const std::size_t colon = address.rfind(':');
    port = address.substr(colon + 1, address.find('/', colon) - colon - 1);
}

bool LocalServer::HasEnded() {
    return process == 0 || waitpid(process, nullptr, WNOHANG) != 0;
}

void LocalServer::KeepAlive() {
    if (HasEnded()) Start();
}

void LocalServer::Stop() {
    if (HasEnded()) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    process = 0;
}

LocalServer::~LocalServer() {
    Stop();
}

}  // namespace duskvale
