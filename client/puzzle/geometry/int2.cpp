/*
 * Moves an int2 one step to a side or away from it, by the offset from Util::SideOffset.
 */
#include "puzzle/geometry/int2.h"

#include "puzzle/basics/Util.h"

namespace Assets::AOTAssembly::Game::Link {

int2 int2::operator+(ESide side) const { return *this + Util::SideOffset(side); }
int2 int2::operator-(ESide side) const { return *this - Util::SideOffset(side); }

}  // namespace Assets::AOTAssembly::Game::Link
