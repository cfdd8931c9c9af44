/*
 * Does the small sums that the puzzle shares: whole square roots, checked conversions to 32 bits,
 * turns of sides and grid positions, and distances. The explosion tables are filled from one
 * template, and Distance builds on SqrtInt to stay in whole numbers.
 */
#include "puzzle/basics/Util.h"

#include "host/base/Random.h"
#include "puzzle/basics/Match3Config.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// Row y holds 2 * (Reach - |y|) + 1 offsets, so a reach of 2 gives 1 + 3 + 5 + 3 + 1 = 13.
template <int Reach>
constexpr auto Diamond() {
  std::array<Position, 2 * Reach*(Reach + 1) + 1> offsets;
  size_t count = 0;
  for (int y = Reach; y >= -Reach; --y) {
    int half = Reach - (y < 0 ? -y : y);
    for (int x = -half; x <= half; ++x) offsets[count++] = {x, y};
  }
  return offsets;
}

}  // namespace

const std::array<Position, 13> Util::BombSmallExplodeRange = Diamond<2>();
const std::array<Position, 25> Util::BombBigExplodeRange = Diamond<3>();

uint32_t Util::SqrtInt(uint32_t val) {
  uint32_t root = 0;
  // Starting at bit 15 keeps the square within 32 bits. For 10 the bits 2 and 1 stay (4 and 9 are
  // not above 10), which makes 3.
  for (uint32_t bit = 1u << 15; bit; bit >>= 1)
    if (uint32_t larger = root | bit; larger * larger <= val) root = larger;
  return root;
}

int32_t Util::Int(double o) {
  double whole = std::nearbyint(o);
  // Put as a negation so that NaN, which fails both comparisons, throws too.
  if (!(whole >= INT32_MIN && whole <= INT32_MAX)) throw std::out_of_range(Format("{0} is no 32-bit number", o));
  return int32_t(whole);
}

int32_t Util::Int(std::string_view o) {
  std::string text(o);
  size_t end = 0;
  int32_t value = std::stoi(text, &end);
  if (text.find_first_not_of(" \t\r\n", end) != text.npos) throw std::invalid_argument(text + " is no whole number");
  return value;
}

int32_t Util::GetRandom(int32_t min, int32_t max) { return host::Random::Range(min, max); }

Held<PBCellPos> Util::TransPos(const PBCellPos& pos) {
  Held<PBCellPos> turned = PBCellPos::New();
  turned->X(host::WrapSub(2, pos.Y()));
  turned->Y(pos.X());
  return turned;
}

std::string Util::Size2String(uint32_t size) { return Format("{0:0.00}MB", size / 1024.0 / 1024.0); }

int2 Util::SideOffset(ESide side) {
  static constexpr int2 kOffsets[] = {{0, -1}, {1, 1}, {1, 0}, {1, -1}, {0, 1}, {-1, -1}, {-1, 0}, {-1, 1}};
  return size_t(side) < std::size(kOffsets) ? kOffsets[side] : int2();
}

ESide Util::RotateSide(ESide side, int steps) {
  auto found = std::ranges::find(allSides, side);
  // A negative sum wraps round, and the remainder is still right because 8 divides the range of
  // size_t: index 0 and -1 step give 7.
  return found == allSides.end() ? side : allSides[size_t(found - allSides.begin() + steps) % allSides.size()];
}

float Util::Repeat(float value, float max) { return std::fmod(std::fmod(value, max) + max, max); }

uint32_t Distance::Between(Position p0, Position p1) {
  auto length = uint32_t(Match3Config::Instance().FallingStraightLen);
  Position step = p1 - p0;
  // A negative step wraps as well, but its square comes out the same as that of the positive one.
  uint32_t dx = length * uint32_t(step.X()), dy = length * uint32_t(step.Y());
  return Util::SqrtInt(dx * dx + dy * dy);
}

}  // namespace Assets::AOTAssembly::Game::Link
