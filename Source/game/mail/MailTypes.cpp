#include "game/MetaTypes.h"

#include "game/MetaSimulation.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/mail/MailCommands.h"
#include "game/mail/MailEvents.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim {

namespace Mail {

QZ_RECORD(RequestExternalMessageBoxCreate, UniqueName)
QZ_RECORD(RequestExternalMessageBoxDelete, UniqueName)
QZ_RECORD(RequestDeleteAllMessages, MessageBoxId)

} // namespace Mail

namespace Meta {

QZ_RECORD(RequestExternalDeleteAllMessages, MessageBox, MessageIds)
QZ_RECORD(SystemMailMessageReceivedEvent, MessageBoxID, MessageID)
QZ_RECORD(MailReadEvent, Message)
QZ_RECORD(MailDeletedEvent, MsgID)
QZ_RECORD(MailAttachmentsClaimedEvent, Message)

} // namespace Meta

void RegisterMailTypes() {
    Types::Register("BrackwenSim",
                    {&TypeOf<ProtoSystemMailTemplate>(), &TypeOf<ProtoExternalMailTemplate>(), &TypeOf<Mail::Message>(),
                     &TypeOf<Mail::MessageBox>(), &TypeOf<Mail::WyMessageRepository::MsgSetInfo>(),
                     &TypeOf<MetaSimMessageContent>(), &TypeOf<ExternallyDeliveredMessageContentAdaptor>()});
    Types::Register("BrackwenSim",
                    {&TypeOf<RequestExternalMessageBoxCreate>(), &TypeOf<RequestExternalMessageBoxDelete>(),
                     &TypeOf<RequestDeleteMessages>(), &TypeOf<RequestDeleteAllMessages>(),
                     &TypeOf<RequestExternalDeleteAllMessages>(), &TypeOf<SystemMailMessageReceivedEvent>(),
                     &TypeOf<MailReadEvent>(), &TypeOf<MailDeletedEvent>(), &TypeOf<MailAttachmentsClaimedEvent>()});
    SimCommandHandlers::Register({&TypeOf<MarkMailReadCmd>(), &TypeOf<DeleteMailCmd>(), &TypeOf<ClaimMailCmd>(),
                                  &TypeOf<FetchAndIngestExternalMailCmd>(), &TypeOf<UpdateUnreadMailCountCmd>()});
}

} // namespace Brackwen::Sim
