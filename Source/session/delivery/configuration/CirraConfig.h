#pragma once
// The base class for configurations from the configuration service. Their JSON is converted to an object of the
// requested class.
//
//     class ShopConfig final : public CirraConfig {
//     public:
//         static void Describe(DescriptionOf<ShopConfig>& type);      // its fields are the members of the JSON object
//         std::string Title;
//     };
//     Ref<ShopConfig> shop = co_await loader->GetCirraConfig<ShopConfig>("shop");
//
// A CirraRawConfig contains the JSON text itself, and a CirraLuaConfig contains a script. ConfigJson.h reads the fields
// of all other classes.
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

    std::string RawData; // the configuration's JSON text
};

class CirraLuaConfig final : public CirraConfig {
public:
    static void Describe(DescriptionOf<CirraLuaConfig>& type);

    std::string Lua;
};

// Class markup that specifies the schema of the class's configurations.
struct CirraSchemaType {
    static void Describe(DescriptionOf<CirraSchemaType>& type);
    std::string SchemaType; // the full name of a class
};

// Replaces the placeholders in a configuration's text before it is parsed.
using PatternWildcardReplacer = std::function<std::string(const std::string& configId, const std::string& text)>;

// Throws if `text` isn't valid JSON or doesn't match the class. Returns null for a JSON null. If `isLocal` is set, the
// text for a CirraLuaConfig is the script itself instead of JSON.
Ref<CirraConfig> ParseRawConfig(const Type& kind, const std::string& configId, std::string text, bool isLocal = false,
                                const PatternWildcardReplacer& replacer = {});

} // namespace Brackwen::Client
