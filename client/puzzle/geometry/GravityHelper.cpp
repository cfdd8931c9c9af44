/*
 * Finds where a chip flows to, straight or diagonally, and whether the next cell's gravity lets it
 * in. The public methods differ only in the turn that they pass on.
 */
#include "puzzle/geometry/GravityHelper.h"

#include "puzzle/basics/Util.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// In eighths of a turn, clockwise from the gravity.
constexpr int kStraight = 0, kLeft = 1, kRight = -1, kBack = 4;

bool IsGravity(ESide side) { return std::ranges::count(Util::StraightSides, side) > 0; }

// Without gravity `next` becomes Zero, which is also a real position, so only the result tells the
// two apart.
bool FlowNext(Position pos, ESide side, int turn, Position& next) {
  int2 step = Util::SideOffset(Util::RotateSide(side, turn));
  next = IsGravity(side) ? pos.Transform(step.x, step.y) : Position::Zero;
  return IsGravity(side);
}

// With gravity down, a left flow is refused by a cell that pulls up (4) or right (4 + 2 = 6), a
// right flow by up or left (4 - 2 = 2). For a straight flow both tests are the same.
bool FlowEnabled(ESide cur, ESide next, int turn) {
  return IsGravity(cur) && next != Util::RotateSide(cur, kBack) && next != Util::RotateSide(cur, kBack + 2 * turn);
}

}  // namespace

bool GravityHelper::GetStraightFlowNext(Position pos, ESide side, Position& next) { return FlowNext(pos, side, kStraight, next); }
bool GravityHelper::GetDiagonalFlowNextLeft(Position pos, ESide side, Position& next) { return FlowNext(pos, side, kLeft, next); }
bool GravityHelper::GetDiagonalFlowNextRight(Position pos, ESide side, Position& next) { return FlowNext(pos, side, kRight, next); }

bool GravityHelper::IsStraightFlowEnabled(ESide cur, ESide next) { return FlowEnabled(cur, next, kStraight); }
bool GravityHelper::IsDiagonalFlowNextLeftEnabled(ESide cur, ESide next) { return FlowEnabled(cur, next, kLeft); }
bool GravityHelper::IsDiagonalFlowNextRightEnabled(ESide cur, ESide next) { return FlowEnabled(cur, next, kRight); }

}  // namespace Assets::AOTAssembly::Game::Link
