#pragma once
// A player who hasn't chosen a name has a default name with the player's id. It is stored, sent and compared in
// English, and only translated where it is shown, alone or within a sentence:
//
//     label->_text = TranslateDefaultNames("Called by Player 42.", content);
#include "content/IProtoResolver.h"
#include "content/Names.h"

namespace Brackwen::Sim {

std::string TranslateDefaultNames(const std::string& text, const Ref<IProtoResolver>& content); // `content` may be null

} // namespace Brackwen::Sim
