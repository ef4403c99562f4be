#pragma once
// A layered configuration document: JSON with comments, inheritance, switches and references.
//
//     Ref<QzConfig> config = QzConfig::CreateFromFile("Config/app", &options);      // finds app.qzconfig or app.json
//     int size = config->GetValue<int>("batching.max_size", 10);                    // 10 if absent
//     Ref<QzConfig> logging = config->GetValueAsBuildConfig("logging");             // a section; empty if absent
//
// "__parent__" names the parent document, whose values this document inherits and overrides (Merge.h). "__name__"
// selects a branch by the option called "name" (Switches.h). "$(name)" is replaced by an option or by another value of
// the document (References.h). "@{file:key}" is replaced by a value from another document. Its long form is
// {"__extern__": {"path": "file", "key": "key", "options": {…}}}.
//
// A missing or unreadable document counts as empty, and a missing value isn't an error. QzConfig isn't thread-safe.
#include "core/config/ConfigOptions.h"
#include "core/config/Json.h"
#include "runtime/objects/Ref.h"

namespace Qz::Core::Config {

class QzConfig : public Object {
public:
    QzConfig() = default;
    explicit QzConfig(JsonObject data) : _data(std::move(data)) {}

    static Ref<QzConfig> CreateFromFile(const std::string& path, ConfigOptions* options = nullptr);
    static Ref<QzConfig> CreateFromFileRaw(const std::string& path, bool resolveInheritance);
    static Ref<QzConfig> CreateFromJson(std::string_view json, const ConfigOptions* options = nullptr);
    static Ref<QzConfig> CreateFromJsonRaw(std::string_view json);

    // Loads a document and resolves its inheritance, switches and references. Adds "ConfigRoot" and "ConfigName", the
    // document's directory and name, to the options.
    void LoadFromFile(const std::string& path, ConfigOptions* options = nullptr);
    // Loads a document without resolving references and switches. Resolves inheritance only if `resolveInheritance` is
    // set.
    void LoadFromFileRaw(const std::string& path, bool resolveInheritance);
    // Loads a JSON string and resolves its internal references. Resolves its switches only if `options` isn't null.
    void LoadFromJson(std::string_view json, const ConfigOptions* options = nullptr);
    // Loads a JSON string without resolving anything. Dotted keys are expanded into nested objects.
    void LoadFromJsonRaw(std::string_view json);

    // The absolute path of the document's file, with "/" as the separator. Empty if the document doesn't come from a
    // file.
    const std::string& Path() const { return _path; }
    void SetPath(const std::string& path);
    // Returns the path stored at `key`, resolved against the document's directory. Empty if there is none.
    std::string GetPath(std::string_view key) const;

    bool IsEmpty() const { return Root().IsEmpty(); }
    void Clear();
    void Merge(const JsonObject& data); // values in `data` take precedence
    void Merge(const Ref<QzConfig>& other);
    Ref<QzConfig> Clone() const { return New<QzConfig>(Root()); }

    // Keys are dotted paths. GetValue returns `defaultValue` if there is no value that can be read as a T. The other
    // functions throw an Exception if an element isn't a T. The exception names the key and holds the cause.
    template<class T> T GetValue(std::string_view key, T defaultValue = T()) const {
        return Json::GetValue<T>(_data, KeyPath::FromDotted(key), std::move(defaultValue));
    }
    template<class T> std::optional<JsonMap<T>> GetValueAsDictionary(std::string_view key) const {
        return Read(key, [&](const KeyPath& path) { return Json::GetValueAsDictionary<T>(_data, path); });
    }
    template<class T> std::optional<std::vector<T>> GetValueAsList(std::string_view key) const {
        return Read(key, [&](const KeyPath& path) { return Json::GetValueAsList<T>(_data, path); });
    }
    template<class T> std::optional<Array<T>> GetValueAsArray(std::string_view key) const {
        return Read(key, [&](const KeyPath& path) { return Json::GetValueAsArray<T>(_data, path); });
    }

    // Return sections as separate documents. If a section isn't an object, its document is empty. Sections in lists
    // have no path.
    Ref<QzConfig> GetValueAsBuildConfig(std::string_view key) const;
    std::optional<std::vector<Ref<QzConfig>>> GetValueAsBuildConfigList(std::string_view key) const;
    std::optional<Array<Ref<QzConfig>>> GetValueAsBuildConfigArray(std::string_view key) const;
    std::optional<Dictionary<std::string, Ref<QzConfig>>> GetValueAsBuildConfigDictionary(std::string_view key) const;

    void SetValue(std::string_view key, JsonValue value);
    void RemoveValue(std::string_view key);

    std::string ToJson(bool prettyPrint) const { return _data.ToJson(prettyPrint); }
    std::string ToString() const override { return ToJson(false); }

    // Set by every change to the document. The code that reacts to the change clears it.
    bool IsModified = true;

    // Whether to print the document to the console after each loading step.
    static inline bool Debug = false;

private:
    struct Loading;

    const JsonObject& Root() const { return _data.As<JsonObject>(); }
    JsonObject& EditRoot();

    void LoadFromFile(const std::string& path, ConfigOptions& options, const Loading* outer);
    static void ResolveExternals(JsonValue& value, const Loading& loading);
    static std::optional<JsonValue> ReadExternal(const JsonValue& reference, const Loading& loading);
    void PrintDebug(std::string_view message, bool isMajor = true) const;

    template<class Reading> static auto Read(std::string_view key, const Reading& reading) {
        try {
            return reading(KeyPath::FromDotted(key));
        } catch (...) {
            RaiseReadFailure(key);
        }
    }
    [[noreturn]] static void RaiseReadFailure(std::string_view key);

    std::string _path;
    JsonValue _data = JsonObject(); // always an object
};

} // namespace Qz::Core::Config
