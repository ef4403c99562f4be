#pragma once
// Registers the types and commands of the clubs' bingo game, and the view of its document.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterClubZidorTypes();
void RegisterClubZidorViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim
