/*
 * Checks how types turn into JSON and back through a single Members method, which names each
 * member once for both directions. The sample types cover plain members, containers, a family read
 * through its base class, and a type that can't be written. ToJson and FromJson drive Members, and
 * the tests compare the dumped text, so the order of the keys counts as well. Failed reads are
 * expected to throw with a message that leads to the member.
 */
#include <gmock/gmock.h>

#include <map>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"

namespace engine {
namespace {

enum class Mood { Calm, Angry };

struct Broken {};
// Stands for a member whose writing fails. The reading side does nothing, but has to exist because
// the same Members call serves both directions.
void to_json(Json&, const Broken&) {
    throw std::runtime_error("broken");
}
void from_json(const Json&, Broken&) {}

struct Part {
    int size = 1;
    void Members(JsonMembers& json) { json("s", size); }
    bool operator==(const Part&) const = default;
};

struct Animal {
    virtual ~Animal() = default;
    // Lets a pointer to the base be read: it picks the class to construct, which the reader can't
    // know from the pointer's type.
    static std::shared_ptr<Animal> FromJson(const Json& in);

    int legs = 4;
    std::optional<std::vector<int>> toes;

    virtual void Members(JsonMembers& json) {
        // Kind is virtual, so the text written is that of the real class. Reading skips it, since
        // FromJson has used it by then to choose the class.
        json.WriteOnly("kind", Kind());
        json("legs", legs);
        json("toes", toes);
    }
    virtual std::string Kind() const { return "animal"; }
};

struct Bird : Animal {
    int wings = 2;
    int notices = 0;

    void Members(JsonMembers& json) override {
        // Written from the value, but read through the function, so that a class can react to a
        // new value; notices counts these calls.
        json.Property("wings", wings, [this](int count) {
            wings = count;
            ++notices;
        });
        // Called last, which puts the bird's own keys before those of the base in the dumped text.
        Animal::Members(json);
    }
    std::string Kind() const override { return "bird"; }
};

std::shared_ptr<Animal> Animal::FromJson(const Json& in) {
    if (!in.is_object()) return nullptr;
    // A missing or unknown kind gives a plain Animal. The object is constructed first, so members
    // without a key keep their defaults.
    std::shared_ptr<Animal> animal =
        in.value("kind", "") == "bird" ? std::make_shared<Bird>() : std::make_shared<Animal>();
    // The namespace is needed because the static FromJson hides the function of that name. Members
    // is virtual, so a Bird behind the reference reads its wings too.
    engine::FromJson(in, *animal);
    return animal;
}

struct Everything {
    bool flag = true;
    std::int64_t large = 0;
    float share = 0;
    std::string text;
    Mood mood = Mood::Calm;
    std::vector<std::vector<int>> rows;
    std::vector<bool> flags;
    std::array<int, 3> slots{};
    std::map<int, Part> parts;
    std::map<std::string, int> counts;
    std::shared_ptr<Part> spare;
    std::optional<int> maybe;

    void Members(JsonMembers& json) {
        json("flag", flag);
        json("large", large);
        json("share", share);
        json("text", text);
        json("mood", mood);
        json("rows", rows);
        json("flags", flags);
        json("slots", slots);
        json("parts", parts);
        json("counts", counts);
        json("spare", spare);
        json.OrNull("maybe", maybe);
    }
};

TEST(JsonMembers, EveryKindOfMemberComesBackAsItWas) {
    const std::string text =
        R"({"flag":false,"large":9007199254740993,"share":0.5,"text":"月","mood":1,"rows":[[1],[],[2,3]],)"
        R"("flags":[true,false],"slots":[4,5,6],"parts":{"2":{"s":3},"9":{"s":7}},"counts":{"a":1},"spare":{"s":8},)"
        R"("maybe":5})";
    // 9007199254740993 is 2^53 + 1, which a double can't hold, so it survives only if it stays an
    // integer throughout. The integer keys of parts become texts such as "2".
    EXPECT_EQ(ToJson(FromJson<Everything>(Json::parse(text))).dump(), text);
}

TEST(JsonMembers, AbsentValuesAreLeftOutUnlessAskedAsNull) {
    const Json json = ToJson(Everything());
    // An empty pointer loses its key, while OrNull keeps the key with a null.
    EXPECT_FALSE(json.contains("spare"));
    EXPECT_TRUE(json.at("maybe").is_null());
}

TEST(JsonMembers, FamiliesAreWrittenAndReadThroughTheirBase) {
    std::shared_ptr<Animal> bird = std::make_shared<Bird>();
    bird->legs = 2;
    EXPECT_EQ(ToJson(bird).dump(), R"({"wings":2,"kind":"bird","legs":2})");

    // The unknown key "song" is passed over without an error.
    const auto read = FromJson<std::shared_ptr<Animal>>(Json::parse(R"({"kind":"bird","wings":1,"song":"la"})"));
    const auto* readBird = dynamic_cast<const Bird*>(read.get());
    ASSERT_NE(readBird, nullptr);
    EXPECT_EQ(readBird->wings, 1);
    EXPECT_EQ(readBird->notices, 1);
    EXPECT_EQ(readBird->legs, 4) << "a missing key keeps the constructed value";
}

TEST(JsonMembers, NumbersAreReadFromTextsAndWrongValuesFailTheRead) {
    EXPECT_EQ(FromJson<Part>(Json::parse(R"({"s":" 12 "})")).size, 12);
    EXPECT_EQ(FromJson<Part>(Json::parse(R"({"s":12.0})")).size, 12);
    // A whole number such as 12.0 fits an int, but 1.5 does not, and 4294967296 is 2^32, too large
    // for 32 bits. The last two texts aren't objects at all.
    for (const char* wrong : {R"({"s":"x"})", R"({"s":1.5})", R"({"s":4294967296})", R"({"s":[1]})", R"({"s":1e300})",
                              R"([1])", R"("s")"}) {
        EXPECT_ANY_THROW(FromJson<Part>(Json::parse(wrong))) << wrong;
    }
    EXPECT_ANY_THROW((FromJson<std::map<int, int>>(Json::parse(R"({"1x":1})"))));

    EXPECT_EQ(FromJson<double>(Json(" +0.25 ")), 0.25);
    EXPECT_EQ(FromJson<double>(Json("-5e-1")), -0.5);
    for (const char* wrong : {"", "0,25", "1.5x", "0x10", "nan", "1e999"})
        EXPECT_ANY_THROW(FromJson<double>(Json(wrong))) << wrong;
}

TEST(JsonMembers, ErrorsNameTheMemberButNotItsValue) {
    try {
        FromJson<Everything>(Json::parse(R"({"parts":{"1":{"s":"secret"}}})"));
        FAIL();
    } catch (const std::exception& error) {
        // The path holds the names of the members but not the map's key "1", and of the value it
        // gives just the type, so "secret" can't end up in a log.
        EXPECT_STREQ(error.what(), "parts: s: expected an integer, found string");
    }
}

TEST(JsonMembers, TablesSpellFlagsAndListsAsTexts) {
    struct Row {
        bool yes = true;
        std::vector<int> cells{1};
        void Members(JsonMembers& json) {
            json("yes", Flag{yes});
            json("cells", IntText{cells});
        }
    };
    // Each pair is what is read and what is then written. A cell that isn't a number becomes 0, a
    // bare 7 is a list of one, and true counts as no, because a flag is 1 or "1". Null and a
    // missing key leave the defaults, yes and {1}.
    for (const auto& [given, written] : std::map<std::string, std::string>{
             {R"({"yes":1,"cells":"3,x,5"})", R"({"yes":1,"cells":"3,0,5"})"},
             {R"({"yes":"1","cells":""})", R"({"yes":1,"cells":""})"},
             {R"({"yes":true,"cells":7})", R"({"yes":0,"cells":"7"})"},
             {R"({"yes":null})", R"({"yes":1,"cells":"1"})"},
         }) {
        EXPECT_EQ(ToJson(FromJson<Row>(Json::parse(given))).dump(), written) << given;
    }
}

TEST(JsonMembers, AMemberThatCannotBeWrittenCostsOnlyItself) {
    struct Owner {
        Broken broken;
        int sound = 3;
        void Members(JsonMembers& json) {
            json("broken", broken);
            json("sound", sound);
        }
    };
    // The exception from to_json stays within its member: the key is left out and writing goes on
    // with the next.
    EXPECT_EQ(ToJson(Owner()).dump(), R"({"sound":3})");
}

}  // namespace
}  // namespace engine
