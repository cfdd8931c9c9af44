/*
 * Gives access to the three event hubs and implements the question event, which asks its handlers
 * in the order they were added.
 */
#include "puzzle/basics/LogicDelegates.h"

namespace Assets::AOTAssembly::Game::Link {

LevelLogicDelegate& LevelLogicDelegate::Inst() { return GetInstance(); }
CellLogicDelegate& CellLogicDelegate::Inst() { return GetInstance(); }
BonusLogicDelegate& BonusLogicDelegate::Inst() { return GetInstance(); }

void ChessboardEffectQuestion::operator-=(const Handler& handler) {
  // Searches from the back, so of A, B, A the last A goes; base() points one past the hit, hence
  // std::prev.
  auto last = std::find(handlers_.rbegin(), handlers_.rend(), handler);
  if (last != handlers_.rend()) handlers_.erase(std::prev(last.base()));
}

ChessboardEffectQuestion::operator bool() const {
  return std::ranges::any_of(handlers_, [](const Handler& handler) { return bool(handler); });
}

int32_t ChessboardEffectQuestion::operator()(const std::string& effect, float number, Position pos, const std::string& text,
                                             bool flag) const {
  int32_t answer = 0;
  // Walks a copy, since a handler may add or remove handlers while it runs.
  for (const Handler& handler : std::vector(handlers_))
    if (handler) answer = handler(effect, number, pos, text, flag);
  return answer;
}

}  // namespace Assets::AOTAssembly::Game::Link
