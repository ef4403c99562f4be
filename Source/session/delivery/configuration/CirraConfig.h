#pragma once
// A configuration from the configuration service: a JSON text, which becomes an object of the class that is asked for.
//
//     class ShopConfig final : public CirraConfig {
//     public:
//         static void Describe(DescriptionOf<ShopConfig>& type);      // its fields are the members of the JSON object
//         std::string Title;
//     };
//     Ref<ShopConfig> shop = co_await loader->GetCirraConfig<ShopConfig>("shop");
//
// A CirraRawConfig keeps the text, and a CirraLuaConfig has a script. ConfigJson.h reads the fields.
#include "content/Names.h"
#include "runtime/collections/HashSet.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Client {

class CirraConfig : public Object {
public:
    static void Describe(DescriptionOf<CirraConfig>& type);

    virtual HashSet<std::string> GetRequiredBundles() const { return {}; }
};

class CirraRawConfig final : public CirraConfig {
public:
    static void Describe(DescriptionOf<CirraRawConfig>& type);

    std::string RawData; // JSON
};

class CirraLuaConfig final : public CirraConfig {
public:
    static void Describe(DescriptionOf<CirraLuaConfig>& type);

    std::string Lua;
};

// Marks a class with the schema of its configurations.
struct CirraSchemaType {
    static void Describe(DescriptionOf<CirraSchemaType>& type);
    std::string SchemaType; // the full name of a class
};

// Replaces the placeholders in the text of a configuration before it is parsed.
using PatternWildcardReplacer = std::function<std::string(const std::string& configId, const std::string& text)>;

// Throws if the text isn't JSON, or doesn't fit the class. Returns null for a JSON null. For a CirraLuaConfig with
// `isLocal`, the text is the script itself, not JSON.
Ref<CirraConfig> ParseRawConfig(const Type& kind, const std::string& configId, std::string text, bool isLocal = false,
                                const PatternWildcardReplacer& replacer = {});

} // namespace Brackwen::Client
