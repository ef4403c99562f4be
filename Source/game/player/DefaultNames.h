#pragma once
// A player who has chosen no name is called by his id. Everybody stores and sends that name in English, and compares it
// so; only where it is shown does each reader see it in his own language, alone or within a sentence:
//
//     label->_text = TranslateDefaultNames("Called by Player 42.", content);
#include "content/IProtoResolver.h"
#include "content/Names.h"

namespace Brackwen::Sim {

std::string TranslateDefaultNames(const std::string& text, const Ref<IProtoResolver>& content); // which may be empty

} // namespace Brackwen::Sim
