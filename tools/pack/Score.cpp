#include "tools/pack/Score.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/base/Json.h"

namespace duskvale::pack {
namespace {

using engine::Json;

struct Chord {
    double start, length;
    int root;  // 0 is C
    std::vector<int> steps;
};

// "f#" is 6; cuts it off the text.
int TakePitch(std::string_view& text) {
    static constexpr std::string_view kNames = "c d ef g a b";
    const size_t found = text.empty() || text[0] == ' '
                             ? std::string_view::npos
                             : kNames.find(static_cast<char>(std::tolower(static_cast<unsigned char>(text[0]))));
    if (found == std::string_view::npos) throw std::invalid_argument("\"" + std::string(text) + "\" is no note");
    int pitch = static_cast<int>(found);
    text.remove_prefix(1);
    for (; !text.empty() && (text[0] == '#' || text[0] == 'b'); text.remove_prefix(1)) pitch += text[0] == '#' ? 1 : -1;
    return (pitch + 12) % 12;
}

int ReadKey(std::string_view text) {
    const std::string whole(text);
    const bool isFlatC = text.size() > 1 && (text[0] == 'c' || text[0] == 'C') && text[1] == 'b';
    const int pitch = TakePitch(text);
    if (text.size() != 1 || !std::isdigit(static_cast<unsigned char>(text[0])))
        throw std::invalid_argument("\"" + whole + "\" should be a note such as c#5");
    return pitch + 12 * (text[0] - '0' + (isFlatC ? 0 : 1));
}

std::vector<Chord> ReadChords(const std::string& text, double beats) {
    static const std::map<std::string, std::vector<int>, std::less<>> kinds = {{"", {0, 4, 7}},
                                                                               {"m", {0, 3, 7}},
                                                                               {"7", {0, 4, 7, 10}},
                                                                               {"m7", {0, 3, 7, 10}},
                                                                               {"maj7", {0, 4, 7, 11}},
                                                                               {"sus4", {0, 5, 7}},
                                                                               {"sus2", {0, 2, 7}},
                                                                               {"dim", {0, 3, 6}},
                                                                               {"add9", {0, 2, 4, 7}},
                                                                               {"madd9", {0, 2, 3, 7}},
                                                                               {"6", {0, 4, 7, 9}},
                                                                               {"m6", {0, 3, 7, 9}},
                                                                               {"5", {0, 7}}};
    std::vector<Chord> chords;
    std::stringstream bars(text);
    int number = 0;
    for (std::string bar; std::getline(bars, bar, '|'); ++number) {
        std::vector<std::string> names;
        std::stringstream words(bar);
        for (std::string word; words >> word;) names.push_back(word);
        for (size_t i = 0; i < names.size(); ++i) {
            std::string_view rest = names[i];
            const double length = beats / static_cast<double>(names.size());
            const int root = TakePitch(rest);
            const auto kind = kinds.find(rest);
            if (kind == kinds.end()) throw std::invalid_argument("no chord is called \"" + names[i] + "\"");
            chords.push_back({number * beats + static_cast<double>(i) * length, length, root, kind->second});
        }
    }
    return chords;
}

struct Token {
    std::string what;
    double length;
};

// "a4:1.5 -:.5 | c5" with the bars checked.
std::vector<Token> ReadTokens(const std::string& text, double beats) {
    std::vector<Token> tokens;
    std::stringstream words(text);
    double inBar = 0;
    for (std::string word; words >> word;) {
        if (word == "|") {
            if (std::abs(inBar - beats) > 0.001)
                throw std::invalid_argument("a bar of " + std::to_string(inBar) + " beats in \"" + text + "\"");
            inBar = 0;
            continue;
        }
        const size_t colon = word.find(':');
        const double length = colon == std::string::npos ? 1 : std::stod(word.substr(colon + 1));
        if (length <= 0) throw std::invalid_argument("\"" + word + "\" has no length");
        tokens.push_back({word.substr(0, colon), length});
        inBar += length;
    }
    if (tokens.empty()) throw std::invalid_argument("a part without notes");
    return tokens;
}

// The chord's notes from `low` upwards, so that neighbouring chords stay close together.
std::vector<int> Voicing(const Chord& chord, int low) {
    std::vector<int> keys;
    for (int step : chord.steps) keys.push_back(low + (chord.root + step - low % 12 + 24) % 12);
    std::sort(keys.begin(), keys.end());
    return keys;
}

int KeyOf(const std::string& what, const Chord& chord, int low) {
    const auto from = [&](int pitch) { return low + (pitch - low % 12 + 24) % 12; };
    if (what == "r") return from(chord.root);
    if (what == "f") return from(chord.root + 7);
    const std::vector<int> keys = Voicing(chord, low);
    const int count = static_cast<int>(keys.size()), index = std::stoi(what) - 1;
    if (index < 0) throw std::invalid_argument("\"" + what + "\" is no note of a chord");
    return keys[static_cast<size_t>(index % count)] + 12 * (index / count);
}

}  // namespace

Score Score::Read(const Json& json) {
    Score score;
    score.tempo = json.value("tempo", 80.0);
    const double bar = json.value("beats", 4.0);
    const std::vector<Chord> chords = ReadChords(json.value("chords", "C"), bar);
    if (chords.empty()) throw std::invalid_argument("a score without chords");
    score.beats = chords.back().start + chords.back().length;
    // A player's small unevenness, the same each time.
    uint32_t seed = 1;
    auto uneven = [&](double most) {
        seed = seed * 1664525u + 1013904223u;
        return (static_cast<double>(seed >> 8) / (1 << 24) - 0.5) * 2 * most;
    };
    for (const Json& part : json.at("parts")) {
        int channel = static_cast<int>(score.voices.size());
        channel += channel >= 9 ? 1 : 0;  // the tenth channel is for drums
        const bool drums = part.value("drums", false);
        if (drums)
            channel = 9;
        else
            score.voices.push_back({part.value("instrument", 0), false, part.value("pan", 0.0)});
        const int force = part.value("force", 70), low = ReadKey(part.value("low", "c4"));
        const double hold = part.value("hold", 1.0);  // how much of its length a note sounds
        auto add = [&](double start, double length, int key) {
            const bool strong = std::abs(start / bar - std::floor(start / bar + 0.001)) < 0.01;
            const int weight = force + (strong ? 6 : 0) + static_cast<int>(uneven(5));
            score.notes.push_back(
                {std::max(0.0, start + uneven(0.012)), length * hold, channel, key, std::clamp(weight, 1, 127)});
        };
        if (part.contains("tune")) {
            double at = part.value("start", 0.0);
            for (const Token& token : ReadTokens(part["tune"], bar)) {
                if (token.what != "-") add(at, token.length, ReadKey(token.what));
                at += token.length;
            }
            continue;
        }
        const std::vector<Token> pattern = ReadTokens(part.at("pattern"), bar);
        const double from = part.value("start", 0.0), to = part.value("end", score.beats);
        for (const Chord& chord : chords) {
            size_t next = 0;
            for (double at = 0; at < chord.length - 0.001 && chord.start + at < to; ++next) {
                const Token& token = pattern[next % pattern.size()];
                std::stringstream together(token.what);
                for (std::string one;
                     chord.start + at >= from && token.what != "-" && std::getline(together, one, '+');) {
                    add(chord.start + at, std::min(token.length, chord.length - at),
                        drums ? std::stoi(one) : KeyOf(one, chord, low));
                }
                at += token.length;
            }
        }
    }
    std::stable_sort(score.notes.begin(), score.notes.end(),
                     [](const Note& a, const Note& b) { return a.start < b.start; });
    return score;
}

}  // namespace duskvale::pack
