#include "core/config/References.h"

#include "core/config/Json.h"
#include "core/config/Merge.h"
#include "runtime/Exception.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <span>

namespace Qz::Core::Config {

namespace {

// Returns the value of a reference, or nothing to leave the reference as it is. `isAlone` is set if the reference is
// the whole string.
using Finder = std::function<std::optional<JsonValue>(std::string_view name, bool isAlone)>;

std::string TextFor(std::string_view name, const JsonValue& value) {
    std::string text;
    if (Json::TryConvert(value, text)) return text;
    InvalidCastException failure("unable to convert type " + std::string(NameOf(value.Kind())) + " to text");
    failure.Data()["reference"] = name;
    throw failure;
}

JsonValue FillIn(const std::string& text, const Finder& find) {
    std::string filled;
    size_t copied = 0;
    for (size_t start = 0; (start = text.find("$(", start)) != text.npos;) {
        size_t end = text.find_first_of("()", start + 2);
        if (end == text.npos) break;
        if (text[end] == '(' || end == start + 2) {
            start += 2;
            continue;
        }
        std::string_view name = std::string_view(text).substr(start + 2, end - start - 2);
        ++end;
        bool isAlone = start == 0 && end == text.size();
        if (std::optional<JsonValue> value = find(name, isAlone)) {
            if (isAlone) return *value;
            filled.append(text, copied, start - copied) += TextFor(name, *value);
            copied = end;
        }
        start = end;
    }
    return copied ? filled.append(text, copied) : text;
}

std::optional<JsonValue> FindOption(const ConfigOptions& options, std::string_view name) {
    const std::string* option = options.Find(name);
    return option ? std::optional<JsonValue>(*option) : std::nullopt;
}

// Resolves each value of a document exactly once, in order, or earlier if a reference needs it.
class Resolver {
public:
    Resolver(const JsonValue& document, const ConfigOptions& options)
        : _options(options), _document(document, nullptr) {}

    JsonValue Run() { return Resolve(_document); }

private:
    struct Node {
        Node(const JsonValue& source, Node* parent) : source(source), parent(parent) {}

        const JsonValue& source;
        Node* parent;
        int busy = 0; // number of values being resolved in this subtree, including this one
        std::optional<JsonValue> resolved;
        std::map<std::string, Node, std::less<>> members; // the members visited so far

        Node& Member(std::string_view key, const JsonValue& member) {
            auto found = members.find(key);
            return found != members.end() ? found->second
                                          : members.try_emplace(std::string(key), member, this).first->second;
        }
        void AddBusy(int change) {
            for (Node* node = this; node; node = node->parent) node->busy += change;
        }
    };

    const JsonValue& Resolve(Node& node) {
        if (!node.resolved) {
            node.AddBusy(1);
            node.resolved = ResolveSource(node);
            node.AddBusy(-1);
            node.members.clear();
        }
        return *node.resolved;
    }

    JsonValue ResolveSource(Node& node) {
        if (const std::string* text = node.source.TryAs<std::string>())
            return FillIn(*text, [this](std::string_view name, bool isAlone) { return Find(name, isAlone); });
        if (const JsonArray* items = node.source.TryAs<JsonArray>()) {
            JsonArray resolved;
            for (const JsonValue& item : *items) {
                Node element(item, &node);
                resolved.Add(Resolve(element));
            }
            return resolved;
        }
        if (const JsonObject* object = node.source.TryAs<JsonObject>()) {
            JsonObject resolved;
            for (const auto& [key, member] : *object) resolved.Set(key, Resolve(node.Member(key, member)));
            return resolved;
        }
        return node.source;
    }

    std::optional<JsonValue> Find(std::string_view name, bool isAlone) {
        if (std::optional<JsonValue> option = FindOption(_options, name)) return option;
        Node* node = &_document;
        std::vector<std::string_view> keys = Split(name, '.');
        for (size_t i = 0; i < keys.size(); ++i) {
            // The resolved value may be an object that came from another reference.
            if (node->resolved) return FindIn(*node->resolved, std::span(keys).subspan(i));
            const JsonObject* object = node->source.TryAs<JsonObject>();
            const JsonValue* member = object ? object->Find(keys[i]) : nullptr;
            if (!member) return std::nullopt;
            node = &node->Member(keys[i], *member);
        }
        if (!node->busy) return Resolve(*node);
        // The reference is part of a cycle, so it stays as it is. But within a longer string, a reference to an object
        // is always an error. Returning the object makes the caller throw.
        return isAlone || !node->source.Is<JsonObject>() ? std::nullopt : std::optional(node->source);
    }

    static std::optional<JsonValue> FindIn(const JsonValue& value, std::span<const std::string_view> keys) {
        const JsonValue* at = &value;
        for (std::string_view key : keys) {
            const JsonObject* object = at->TryAs<JsonObject>();
            at = object ? object->Find(key) : nullptr;
            if (!at) return std::nullopt;
        }
        return *at;
    }

    const ConfigOptions& _options;
    Node _document;
};

} // namespace

void FillInOptions(JsonValue& value, const ConfigOptions& options) {
    if (const std::string* text = value.TryAs<std::string>()) {
        value = FillIn(*text, [&](std::string_view name, bool) { return FindOption(options, name); });
    } else if (value.Is<JsonArray>()) {
        for (JsonValue& item : value.Edit<JsonArray>().Edit()) FillInOptions(item, options);
    } else if (value.Is<JsonObject>()) {
        for (auto& [key, member] : value.Edit<JsonObject>().Edit()) FillInOptions(member, options);
    }
}

JsonValue ResolveReferences(const JsonValue& document, const ConfigOptions& options) {
    return Resolver(document, options).Run();
}

void RemoveInheritedMarkers(JsonObject& document) {
    for (auto& [key, value] : document.Edit()) {
        if (const std::string* text = value.TryAs<std::string>()) {
            std::string rest = *text;
            for (size_t at = 0; (at = rest.find(cInherited, at)) != rest.npos;) {
                size_t end = at + cInherited.size();
                for (std::string_view skipped : {" ", ",", " "})
                    end = std::min(rest.find_first_not_of(skipped, end), rest.size());
                rest.erase(at, end - at);
            }
            value = std::move(rest);
        } else if (value.Is<JsonArray>()) {
            std::vector<JsonValue>& items = value.Edit<JsonArray>().Edit();
            auto marker = std::ranges::find(items, JsonValue(cInherited));
            if (marker != items.end()) items.erase(marker);
        } else if (value.Is<JsonObject>()) {
            RemoveInheritedMarkers(value.Edit<JsonObject>());
        }
    }
}

} // namespace Qz::Core::Config
