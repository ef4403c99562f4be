#include "game/zidor/content/ProtoZidorPattern.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoZidorPattern::Describe(DescriptionOf<ProtoZidorPattern>& type) {
    using Self = ProtoZidorPattern;
    ProtoDescription b(type);
    b.Category("zidor_patterns");
    QZ_KEY(InstantZidor, "instant_zidor");
    QZ_KEY(IsJackpotPattern, "jackpot");
    QZ_EACH(QZ_SERIALIZED_FIELD, Pattern, DaubPattern)
}

void ProtoZidorPattern::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    uint64_t bit = 1; // 64 bits, so that spaces after the 32nd are ignored
    for (const JsonNode& column : json.GetArrayAsObjects("pattern")) {
        column.MarkUsed();
        Array<bool>& spaces = Pattern.emplace_back();
        for (const JsonNode& space : column.ChildNodesArray()) {
            bool isPart = false;
            space.GetValue(isPart);
            spaces.push_back(isPart);
            if (isPart) DaubPattern |= static_cast<uint32_t>(bit);
            bit <<= 1;
        }
    }
}

void ProtoZidorPattern::Validate(IValidationServices& services) {
    if (!InstantZidor && DaubPattern == 0) services.RecordError("No pattern was defined.");
}

QZ_CONTENT(ProtoZidorItemPattern, Category("zidor_item_patterns").Namespace("Source.BrackwenSim.Proto"))
void ProtoZidorItemPattern::InitFromJsonNode(ProtoParsingServices&, const JsonNode&) {
    throw NotSupportedException("There are no patterns of items.");
}

void ProtoZidorColumnCollection::ZidorColumn::Describe(DescriptionOf<ZidorColumn>& type) {
    ProtoDescription b(type);
    b.Inside<ProtoZidorColumnCollection>();
    QZ_KEY(Label, "label");
    QZ_KEY(Icon, "icon");
    QZ_KEY(MinValue, "min_value").UpTo("max_value");
    QZ_KEY(MaxValue, "max_value");
    QZ_KEY(ColumnFontMaterial, "column_font_material");
    QZ_KEY(NumberFontMaterial, "number_font_material");
}

void ProtoZidorColumnCollection::Describe(DescriptionOf<ProtoZidorColumnCollection>& type) {
    using Self = ProtoZidorColumnCollection;
    ProtoDescription b(type);
    b.Category("zidor_column_collections");
    QZ_EACH(QZ_SERIALIZED_FIELD, Columns)
}
void ProtoZidorColumnCollection::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    json.GetValue(Columns);
}

Ref<ProtoZidorColumnCollection::ZidorColumn> ProtoZidorColumnCollection::ColumnOf(int32_t number) const {
    for (const auto& column : Columns)
        if (column->MinValue <= number && number <= column->MaxValue) return column;
    return nullptr;
}

} // namespace Brackwen::Sim::Proto
