#include "toolkit/reflection/TypeNames.h"

#include "runtime/types/TypeOf.h"
#include "runtime/types/Types.h"

#include <algorithm>

namespace Qz::Core {

namespace {

constexpr std::pair<std::string_view, std::string_view> cKeywords[] = {
    {"SByte", "sbyte"},     {"Byte", "byte"},  {"Int16", "short"},  {"UInt16", "ushort"}, {"Int32", "int"},
    {"UInt32", "uint"},     {"Int64", "long"}, {"UInt64", "ulong"}, {"Single", "float"},  {"Double", "double"},
    {"Decimal", "decimal"}, {"Char", "char"},  {"Boolean", "bool"}, {"String", "string"}, {"Object", "object"},
};

std::string_view WithoutArity(std::string_view name) { return name.substr(0, name.find('`')); }

// Reads a type name up to the comma or bracket that ends it, and returns it in the format of Type::FullName:
// "Pair`2[[A, library], [B, library]][]" becomes "Pair`2<A, B>[]".
std::string ReadPlainName(std::string_view& text) {
    std::string name;
    auto take = [&text] {
        const char c = text.front();
        text.remove_prefix(1);
        return c;
    };
    while (!text.empty() && text[0] != ',' && text[0] != ']') {
        if (!text.starts_with("[[")) {
            if (text.starts_with("[]")) name += take();
            name += take();
            continue;
        }
        const char* separator = "<";
        while (!text.empty() && take() != ']') {
            text.remove_prefix(std::min(text.find('['), text.size()));
            if (text.empty()) break;
            take();
            name += separator + ReadPlainName(text);
            separator = ", ";
            text.remove_prefix(std::min(text.find(']'), text.size())); // skips the library's name
            if (!text.empty()) take();
        }
        name += '>';
    }
    return name;
}

} // namespace

std::string DeclarationName(const Type& type, bool full) {
    if (type.Kind() == TypeKind::Array) return DeclarationName(*type.ElementType(), full) + "[]";
    for (const auto& [name, keyword] : cKeywords)
        if (type.Name() == name) return std::string(keyword);

    std::string text;
    if (full && type.DeclaringType())
        text = DeclarationName(*type.DeclaringType(), true) + '.';
    else if (full && !type.Namespace().empty())
        text = std::string(type.Namespace()) + '.';
    text += WithoutArity(type.Name());

    const char* separator = "<";
    for (const Type* argument : type.GenericArguments()) {
        text += separator + DeclarationName(*argument, full);
        separator = ", ";
    }
    return type.IsGeneric() ? text + '>' : text;
}

const Type* FindTypeByName(std::string_view name) {
    if (const Type* type = Types::Find(name)) return type;
    if (name == TypeOf<void>().FullName()) return &TypeOf<void>(); // `void` isn't a registered type
    return Types::Find(ReadPlainName(name));
}

} // namespace Qz::Core
