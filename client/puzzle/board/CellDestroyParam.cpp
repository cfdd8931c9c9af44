/*
 * Gives a blow that names only its type the lock time from the configuration.
 */
#include "puzzle/board/CellDestroyParam.h"

#include "puzzle/basics/Match3Config.h"

namespace Assets::AOTAssembly::Game::Link {

CellDestroyParam::CellDestroyParam(eCellDestroyType type) : CellDestroyParam(type, Match3Config::Instance().CellDestroyLockFrame) {}

}  // namespace Assets::AOTAssembly::Game::Link
