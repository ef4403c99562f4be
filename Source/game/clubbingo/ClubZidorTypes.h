#pragma once
// The types of the clubs' bingo game by name, its commands, and its document.

namespace Brackwen::Sim {

class SharedValueViewResolver;

void RegisterClubZidorTypes();
void RegisterClubZidorViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim
