#pragma once
// Converts values to base64 text and back, for text-only channels.
//
//     std::string text = SerializationUtil::SerializeToBase64(batch);
//     auto batch = SerializationUtil::DeserializeFromBase64<Ref<SimCommandBatch>>(text, true);
//
// With `directLoad`, the data must come from a build with the same types. Without it, data from older builds is
// converted.
#include "runtime/io/Base64.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"

namespace Qz::Serialization::SerializationUtil {

template<class T> std::string SerializeToBase64(const T& data, SerializationContext& context) {
    Writer writer(context);
    writer.Serialize(data);
    return EncodeBase64(writer.Bytes());
}
template<class T>
std::string SerializeToBase64(const T& data, Ref<TypeHandler::Cache> cache = TypeHandler::Cache::Global()) {
    SerializationContext context(std::move(cache));
    return SerializeToBase64(data, context);
}

template<class T> T DeserializeFromBase64(std::string_view base64Data, SerializationContext& context) {
    Reader reader(context, DecodeBase64(base64Data));
    T value = reader.Deserialize<T>();
    reader.Close();
    return value;
}
template<class T> T DeserializeFromBase64(std::string_view base64Data, Ref<TypeHandler::Cache> cache, bool directLoad) {
    SerializationContext context(std::move(cache));
    context.directLoad = directLoad;
    return DeserializeFromBase64<T>(base64Data, context);
}
template<class T> T DeserializeFromBase64(std::string_view base64Data, bool directLoad) {
    return DeserializeFromBase64<T>(base64Data, TypeHandler::Cache::Global(), directLoad);
}

} // namespace Qz::Serialization::SerializationUtil
