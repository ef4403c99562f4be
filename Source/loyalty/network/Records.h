#pragma once
// Converts records to and from JSON. The JSON keys are exactly the names of the described fields. Fields whose keys are
// missing keep their default values, and unknown keys are ignored.
//
//     class UserDevice : public ResponseModel {
//     public:
//         static void Describe(DescriptionOf<UserDevice>& type); // QZ_COMPONENT(UserDevice, ResponseModel, Password)
//         std::string Password;
//     };
//     Ref<UserDevice> device = ReadRecord<UserDevice>(text);         // null if the text isn't a UserDevice
//     std::string body = WriteRecord(*device);
#include "loyalty/Names.h"
#include "runtime/json/JsonValue.h"

namespace Orvenna {

// The base class of all responses, because any response may contain a message for the player.
class ResponseModel : public Object {
public:
    static void Describe(DescriptionOf<ResponseModel>& type);
    std::string Message, DisplayTitle, DisplayMessage;
};

Ref<Object> ReadRecord(const Type& type, std::string_view json);
template<class T> Ref<T> ReadRecord(std::string_view json) { return ReadRecord(TypeOf<T>(), json).template As<T>(); }

std::string WriteRecord(const Object& record);

} // namespace Orvenna
