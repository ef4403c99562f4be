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

    virtual HashSet<std::string> GetRequiredBundles() const { return {}; } // it is of no use without these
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

// Marks a class with the schema that its configurations are written by.
struct CirraSchemaType {
    static void Describe(DescriptionOf<CirraSchemaType>& type);
    std::string SchemaType; // the full name of a class
};

// Changes a text before it is read, to put in what only the game knows.
using PatternWildcardReplacer = std::function<std::string(const std::string& configId, const std::string& text)>;

// Throws if the text isn't JSON, or doesn't fit the class. Returns null for a JSON null. A local Lua file is the script
// itself.
Ref<CirraConfig> ParseRawConfig(const Type& kind, const std::string& configId, std::string text, bool isLocal = false,
                                const PatternWildcardReplacer& replacer = {});

} // namespace Brackwen::Client
