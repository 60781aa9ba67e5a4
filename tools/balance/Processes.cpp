/*
 * Spreads jobs over forked processes and collects their results as JSON. Each worker writes one
 * array into a temporary file that was opened before the fork and is thus shared with the parent,
 * which waits for the workers in turn and puts the results back into the order of the jobs.
 */
#include "tools/balance/Processes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/base/Json.h"

namespace duskvale::balance {
namespace {

using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

struct Worker {
    pid_t id;
    File results;
};

std::string ReadAll(std::FILE* file) {
    std::string text;
    char part[1 << 16];
    // The worker's writing has moved the shared file position to the end.
    std::rewind(file);
    while (const std::size_t size = std::fread(part, 1, sizeof part, file)) text.append(part, size);
    return text;
}

}  // namespace

std::vector<engine::Json> InProcesses(int processes, const std::vector<std::function<engine::Json()>>& jobs) {
    std::vector<Worker> workers;
    for (int number = 0; number < processes; ++number) {
        File results(std::tmpfile(), std::fclose);
        if (!results) throw std::runtime_error("no temporary file can be made");
        const pid_t id = fork();
        if (id < 0) throw std::runtime_error("no process can be started");
        if (id == 0) {
            engine::Json own = engine::Json::array();
            // With 3 processes and 7 jobs, worker 1 does jobs 1 and 4.
            for (auto i = static_cast<std::size_t>(number); i < jobs.size(); i += static_cast<std::size_t>(processes))
                own.push_back(jobs[i]());
            std::fputs(own.dump().c_str(), results.get());
            std::fflush(results.get());
            // Leaves without flushing stdio buffers or running exit handlers inherited from the
            // parent, hence the explicit flush above.
            _exit(0);
        }
        workers.push_back({id, std::move(results)});
    }

    std::vector<engine::Json> all(jobs.size());
    bool areWhole = true;
    for (std::size_t number = 0; number < workers.size(); ++number) {
        int status = 0;
        waitpid(workers[number].id, &status, 0);
        if (status != 0) {
            // Goes on, so that the remaining workers are still waited for before the throw.
            areWhole = false;
            continue;
        }
        std::size_t i = number;
        for (engine::Json& result : engine::Json::parse(ReadAll(workers[number].results.get()))) {
            all[i] = std::move(result);
            i += workers.size();
        }
    }
    if (!areWhole) throw std::runtime_error("a process has ended before its work was done");
    return all;
}

}  // namespace duskvale::balance
