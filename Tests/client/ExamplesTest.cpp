// Checks that the names in the headers' examples exist. Authors of templates, configurations and scripts copy these
// examples.
#include "client/fixtures/UIFixture.h"
#include "engine/device/Files.h"
#include "engine/templates/IgnoredKeys.h"
#include "runtime/io/Files.h"
#include "runtime/types/Types.h"
#include "slots/config/JsonReader.h"
#include "slots/scripts/Members.h"
#include "slots/stages/Sequence.h"

#include <filesystem>
#include <regex>

namespace ZodaDerira2 {
namespace {

// Classes that exist only in the examples, where they stand for the reader's own classes.
constexpr std::string_view cMadeUp[] = {"ChestRoundel", "Counter",   "MyParty", "ReelLamp",
                                        "RoomSign",     "ShopPanel", "WinBell"};

// Returns each block of comment lines in a file as one string.
std::vector<std::string> CommentsOf(const std::string& file) {
    std::vector<std::string> comments{""};
    for (const std::string_view line : Split(file, '\n')) {
        const size_t begin = line.find_first_not_of(' ');
        if (begin != line.npos && line.substr(begin).starts_with("//"))
            comments.back().append(line.substr(begin + 2)) += '\n';
        else if (!comments.back().empty())
            comments.emplace_back();
    }
    return comments;
}

struct Key {
    std::string name;
    size_t value; // offset of the value in the text
};

// Returns the keys of the object that begins at offset `at`. Examples are abbreviated, so they aren't valid JSON.
std::vector<Key> KeysOf(const std::string& text, size_t at) {
    std::vector<Key> keys;
    for (int32_t depth = 0; at < text.size(); ++at) {
        if (text[at] == '{' || text[at] == '[') ++depth;
        if ((text[at] == '}' || text[at] == ']') && --depth == 0) break;
        if (text[at] != '"') continue;
        const size_t begin = at + 1;
        at = text.find('"', begin);
        if (at == text.npos) break;
        const size_t colon = text.find_first_not_of(" \n", at + 1);
        if (depth == 1 && colon != text.npos && text[colon] == ':')
            keys.push_back({text.substr(begin, at - begin), text.find_first_not_of(" \n", colon + 1)});
    }
    return keys;
}

std::vector<std::smatch> Matches(const std::string& text, const char* pattern) {
    const std::regex regex(pattern);
    return {std::sregex_iterator(text.begin(), text.end(), regex), {}};
}

const Type* FindStrategy(const std::string& name) {
    for (const Type* type : Types::All())
        if (type->Name() == name && type->IsA(TypeOf<AViewStrategy>())) return type;
    return nullptr;
}
const Type* FindComponent(const std::string& name) {
    try {
        return &FindComponentType(name);
    } catch (const Exception&) {
        return nullptr;
    }
}

class Examples {
public:
    explicit Examples(std::string file) : _file(std::move(file)) {}

    void Check() {
        const auto comments = CommentsOf(ReadTextFile(_file));
        for (const std::string& comment : comments) CheckTemplates(comment);
        for (const std::string& comment : comments) CheckStrategies(comment);
        for (const std::string& comment : comments) CheckCalls(comment);
    }

private:
    void ReportFailure(const std::string& message) const { ADD_FAILURE() << _file << ": " << message; }

    // Returns null for a made-up class. If any other class doesn't exist, reports a failure and returns null.
    const Type* FindUnlessMadeUp(const std::string& name, const Type* (*find)(const std::string&)) const {
        if (std::ranges::find(cMadeUp, name) != std::end(cMadeUp)) return nullptr;
        const Type* type = find(name);
        if (!type) ReportFailure("there is no " + name);
        return type;
    }

    void CheckTemplates(const std::string& text) const {
        for (const std::smatch& match : Matches(text, R"re(\{"type": "(\w+)")re")) {
            const Type* type = FindUnlessMadeUp(match[1], &FindComponent);
            if (!type) continue;
            for (const Key& key : KeysOf(text, static_cast<size_t>(match.position())))
                if (key.name != "type" && !type->FindField(key.name) && !IsIgnored(*type, key.name))
                    ReportFailure(match[1].str() + " has no " + key.name);
        }
        for (const std::smatch& match : Matches(text, R"re("target": "[^"]*:(\w+)",\s+"method": "(\w+)")re")) {
            const Type* type = FindUnlessMadeUp(match[1], &FindComponent);
            if (type && !type->FindMethod(match[2].str()))
                ReportFailure(match[1].str() + " has no method " + match[2].str());
        }
    }

    void CheckStrategies(const std::string& text) {
        for (const std::smatch& match : Matches(text, R"re("(\w+)":\s+\{"Type": "(\w+)")re")) {
            const Type* type = FindUnlessMadeUp(match[2], &FindStrategy);
            if (!type) continue;
            _strategies[match[1]] = type;
            for (const Key& part : KeysOf(text, text.find('{', static_cast<size_t>(match.position()))))
                if (part.name != "Type" && part.value < text.size() && text[part.value] == '{')
                    for (const Key& key : KeysOf(text, part.value)) {
                        const auto member = FindMember(*type, key.name);
                        if (!member.field && !member.property && !IsIgnored(*type, key.name))
                            ReportFailure(match[2].str() + " has no " + key.name);
                    }
        }
    }

    void CheckCalls(const std::string& text) const {
        for (const std::smatch& match : Matches(text, R"re("(?:call |wait |continue )?(\w+) (\w+)[^"]*")re"))
            if (const auto found = _strategies.find(match[1]); found != _strategies.end())
                if (!FindStep(*found->second, match[2].str())) ReportFailure("sequences can't call " + match[0].str());
        for (const std::smatch& match : Matches(text, R"re(\b(\w+):(\w+)\()re"))
            if (const auto found = _strategies.find(match[1]); found != _strategies.end())
                if (!HasMethod(*found->second, match[2].str())) ReportFailure("scripts can't call " + match[0].str());
    }

    std::string _file;
    std::map<std::string, const Type*> _strategies; // strategies by their names in the example
};

struct ExamplesTest : Brackwen::Client::UIFixture {}; // the base class registers the types of all layers

TEST_F(ExamplesTest, UseOnlyExistingNames) {
    size_t files = 0;
    for (const char* layer : {"engine", "screens", "features", "slots"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(InProject("Source/") + layer))
            if (file.path().extension() == ".h") {
                Examples(file.path().string()).Check();
                ++files;
            }
    EXPECT_GT(files, 300u);
}

} // namespace
} // namespace ZodaDerira2
