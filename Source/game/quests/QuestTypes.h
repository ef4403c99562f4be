#pragma once

namespace Brackwen::Sim {

// Makes the quests and the stickers known: their content, what is stored of them, and their commands.
void RegisterQuestTypes();

} // namespace Brackwen::Sim
