#include <chrono>
#include <cstdio>
#include <exception>

#include "tools/pack/Packer.h"
#include "tools/pack/Report.h"

int main(int count, char** given) {
    if (count != 4) {
        std::fprintf(stderr, "usage: duskvale-pack <content folder> <output folder> <icon set.json>\n");
        return 2;
    }
    duskvale::pack::Report report;
    const auto start = std::chrono::steady_clock::now();
    try {
        duskvale::pack::PackContent({given[1], given[2], given[3]}, report);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "duskvale-pack: %s\n", error.what());
        return 1;
    }
    for (const std::string& error : report.errors()) std::fprintf(stderr, "%s\n", error.c_str());
    if (report.failed()) return 1;
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    std::printf("Content packed in %.1f s\n", seconds.count());
    return 0;
}
