#include "engine/assets/TemplateText.h"

#include <iterator>
#include <stdexcept>
#include <vector>

#include "engine/base/Json.h"

namespace engine {
namespace {

// Hands the text to the parser and counts the lines that it has taken.
class CountingIterator {
  public:
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    CountingIterator(const char* at, int* line) : at_(at), line_(line) {}
    reference operator*() const { return *at_; }
    CountingIterator& operator++() {
        if (line_ && *at_ == '\n') ++*line_;
        ++at_;
        return *this;
    }
    bool operator==(const CountingIterator& o) const { return at_ == o.at_; }
    bool operator!=(const CountingIterator& o) const { return at_ != o.at_; }

  private:
    const char* at_;
    int* line_;
};

// Builds the document and notes for each member the line of its name.
class Builder : public nlohmann::json_sax<Json> {
  public:
    Builder(const std::string& file, const int& line) : file_(file), line_(line) {}
    Json root;
    std::string error;

    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(number_integer_t value) override { return Put(value); }
    bool number_unsigned(number_unsigned_t value) override { return Put(value); }
    bool number_float(number_float_t value, const string_t&) override { return Put(value); }
    bool string(string_t& value) override { return Put(std::move(value)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Json::object()); }
    bool start_array(std::size_t) override { return Open(Json::array()); }
    bool key(string_t& name) override {
        std::string place = file_ + ":" + std::to_string(line_);
        if (open_.back().value.contains(name)) {
            error = place + ": \"" + name + "\" stands here twice";
            return false;
        }
        open_.back().places[name] = std::move(place);
        open_.back().key = std::move(name);
        return true;
    }
    bool end_object() override {
        if (!open_.back().places.empty()) open_.back().value[linesKey] = std::move(open_.back().places);
        return Close();
    }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::detail::exception& e) override {
        const std::string text = e.what();
        const size_t reason = text.find("- ");
        error =
            file_ + ":" + std::to_string(line_) + ": " + (reason == std::string::npos ? text : text.substr(reason + 2));
        return false;
    }

  private:
    struct Level {
        Json value, places;
        std::string key;
    };
    bool Open(Json value) {
        open_.push_back({std::move(value), Json::object(), {}});
        return true;
    }
    bool Close() {
        Json value = std::move(open_.back().value);
        open_.pop_back();
        return Put(std::move(value));
    }
    bool Put(Json value) {
        if (open_.empty())
            root = std::move(value);
        else if (open_.back().value.is_array())
            open_.back().value.push_back(std::move(value));
        else
            open_.back().value[open_.back().key] = std::move(value);
        return true;
    }

    const std::string& file_;
    const int& line_;
    std::vector<Level> open_;
};

}  // namespace

Json ParseTemplate(std::string_view text, const std::string& file) {
    int line = 1;
    Builder builder(file, line);
    const char* end = text.data() + text.size();
    const bool good = Json::sax_parse(CountingIterator(text.data(), &line), CountingIterator(end, nullptr), &builder,
                                      nlohmann::detail::input_format_t::json, true, true);
    if (!good) throw std::invalid_argument(builder.error);
    if (!builder.root.is_object()) throw std::invalid_argument(file + ":1: a template is an object: {...}");
    return std::move(builder.root);
}

std::string PlaceOf(const Json& object, std::string_view member) {
    const auto places = object.find(linesKey);
    if (places == object.end()) return "";
    const auto place = places->find(member);
    return place == places->end() ? "" : place->get<std::string>();
}

}  // namespace engine
