#pragma once
// Players who haven't chosen a name have a default name that contains their id. Default names are stored, sent and
// compared in English. They are only translated when a text that contains them is displayed:
//
//     label->_text = TranslateDefaultNames("Called by Player 42.", content);
#include "content/IProtoResolver.h"
#include "content/Names.h"

namespace Brackwen::Sim {

std::string TranslateDefaultNames(const std::string& text, const Ref<IProtoResolver>& content); // `content` may be null

} // namespace Brackwen::Sim
