#pragma once
// An intent tells a screen or a data provider what to show. It is a plain data object that is filled in by the code
// that opens the screen.
//
//     class MailDetailsIntent final : public Object, public IIntent {
//     public:
//         Ref<Message> Mail;
//     };
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

class IIntent {
public:
    virtual ~IIntent() = default;
};

} // namespace Brackwen::Client
