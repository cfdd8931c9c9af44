// From the finger to a chain.
#include "facade/CardBattle.h"
#include "facade/Link.h"
#include "host/base/InvokeEach.h"
#include "host/canvas/EventSystem.h"
#include "puzzle/level/Events.h"
#include "puzzle/view/InitLinkGame.h"
#include "puzzle/view/LinkConfigHelp.h"

using host::InvokeEach;
using host::Vec3;
using Hooks = SlgGame::Facade::Link;

namespace Assets::AOTAssembly::Game::Link {
namespace {

constexpr int32_t kFirstChipSound = 810006, kNextChipSound = 810007;

bool Touch(Position a, Position b) { return std::ranges::count(a.NeighborsWithSlant(), b); }

void TellColor(EColor color) { InvokeEach(Hooks::OnSelectMoreChip, LinkConfigHelp::ChipFromColorGetId(color)); }

}  // namespace

void InitLinkGame::OnPressDown(const Vec3& position) {
  lastPosition = position;
  GiveUp();
  std::vector<host::RaycastResult> hits;
  host::EventSystem::RaycastAll(position, hits);
  // Only the first hit counts, so a chip that lies behind something else starts nothing.
  ChipData* chip = hits.empty() ? nullptr : hits[0].gameObject->GetComponent<ChipData>();
  if (!chip || !chip->CanBeLinked()) return;
  displayLevel->StopShowTip();
  AddToList(chip);
  // Set even if a guide refused the chip. The list is then empty, and OnMove can't start a chain
  // elsewhere.
  pressed = true;
}

void InitLinkGame::OnMove(const Vec3& position) {
  if (!pressed) return;
  // Runs from the finger's last place to this one. With chips 100 wide, a move of 300 that ends in
  // a gap looks again 50 back along it. The length test below also keeps normalize from a zero
  // vector.
  Vec3 way = position - std::exchange(lastPosition, position);
  std::optional<Position> hit = displayLevel->GetChipByScreenPoint(position);
  // A fast finger that ends between two chips has meant the one it just passed.
  if (float square = displayLevel->screenPointWidth; !hit && glm::length(way) > square)
    hit = displayLevel->GetChipByScreenPoint(position - glm::normalize(way) * (square / 2));
  if (hit) AddChiByEndPoint(*hit);
}

void InitLinkGame::AddChiByEndPoint(Position target) {
  if (matchList.empty() || matchList.back()->Pos == target) return;
  // A fast finger skips cells, so the line between is filled in. AddToList tests each against the
  // chain's end at that moment, so after a refused cell the next ones join only if they still
  // touch it.
  for (Position position : GetIntegerPoints(matchList.back()->Pos, target)) {
    DisplayChipBase* view = displayLevel->GetChip(position);
    if (view && view->chipData && view->chipData->CanBeLinked()) AddToList(view->chipData);
  }
}

// Walks the line in whole cells, as Bresenham's algorithm does. From (0, 0) to (3, 1), run is 3
// and rise 1: the error reaches 2 at x = 1, where 4 >= 3 lifts the line, which gives (1, 0), (2,
// 1), (3, 1).
std::vector<Position> InitLinkGame::GetIntegerPoints(Position start, Position end) {
  Position way = end - start;
  bool steep = std::abs(way.X()) < std::abs(way.Y());
  // Swaps x and y of a steep line so that the loop can step along x. Applied twice, it gives the
  // cell back.
  auto flat = [&](Position p) { return steep ? Position(p.Y(), p.X()) : p; };
  Position from = flat(start), to = flat(end);
  bool backwards = to.X() < from.X();
  // A tie would round by the walk's direction, so both ways are walked from the smaller x and the
  // result is turned round at the end.
  if (backwards) std::swap(from, to);

  std::vector<Position> points;
  int32_t run = to.X() - from.X(), rise = std::abs(to.Y() - from.Y()), error = 0;
  for (Position at = from; at.X() <= to.X(); at = at.Right()) {
    if (flat(at) != start) points.push_back(flat(at));
    if (2 * (error += rise) < run) continue;
    at = from.Y() < to.Y() ? at.Up() : at.Down();
    error -= run;
  }
  if (backwards) std::ranges::reverse(points);
  return points;
}

void InitLinkGame::AddToList(ChipData* chip) {
  if (matchList.empty()) return StartChain(chip);
  if (!Touch(matchList.back()->Pos, chip->Pos)) return;
  // Comes before the test for duplicates, which would refuse this chip: after A, B, C, a return to
  // B removes C, while a return to A does nothing.
  if (matchList.size() >= 2 && matchList[matchList.size() - 2] == chip) StepBack();
  else if (!std::ranges::count(matchList, chip, &Ref<ChipData>::get) && Joins(*chip)) DoAdd(chip);
}

void InitLinkGame::StartChain(ChipData* chip) {
  SkeletonView::PlaySound(kFirstChipSound);
  if (isGuide && !guidePos.contains(chip->Pos)) return;
  matchList.emplace_back(chip);
  Scale(*chip, DisplayChipScaleType::Big);
  // A chip without a colour leaves this to the second one, in DoAdd.
  if (chip->Type != CtBonus && chip->Color != ColorNone) TellColor(chip->Color);
  SetChipGray(true);
  InvokeEach(Hooks::OnAddChip);
}

// One colour, and one bonus chip at most.
bool InitLinkGame::Joins(const ChipData& chip) const {
  const ChipData* like = LastOf(chip.Type);
  // A bonus chip doesn't break the colour: after red and bonus, the next colour chip is still
  // compared with the red.
  return !like || (chip.Type == CtColor && chip.Color == like->Color);
}

// The chain's last chip of that type, or none. A hook may have closed the screen, and then all of its chips are gone.
ChipData* InitLinkGame::LastOf(EChipType type) const {
  auto last =
      std::find_if(matchList.rbegin(), matchList.rend(), [&](const Ref<ChipData>& chip) { return chip && chip->Type == type; });
  return last == matchList.rend() ? nullptr : last->get();
}

void InitLinkGame::DoAdd(ChipData* chip) {
  SkeletonView::PlaySound(kNextChipSound);
  matchList.emplace_back(chip);
  Scale(*chip, DisplayChipScaleType::Big);
  // Line i joins chips i and i + 1, so there is one line fewer than chips.
  GameObjectResource& line = *lineList.emplace_back(SkeletonView::NewResource("chipLine.prefab"));
  // Set before Load, in case that finishes at once.
  line.OnResLoaded += {this, [this, index = lineList.size() - 1] { PlaceLine(index); }};
  line.Load();
  SetChipGray(true);
  // Read before the hook, which may end the chain.
  bool getsColor = matchList.size() == 2 && matchList[0] && matchList[0]->Color == ColorNone;
  InvokeEach(Hooks::OnSelectNumChange, int32_t(matchList.size()));
  if (getsColor) TellColor(chip->Color);
}

void InitLinkGame::PlaceLine(size_t index) {
  if (index + 1 >= matchList.size()) return;  // whoever heard of the new chip has ended the chain
  host::GameObject* line = lineList[index]->GameObject();
  const ChipData *from = matchList[index], *to = matchList[index + 1];
  if (!line || !lineRoot || !from || !to) return;
  Position step = to->Pos - from->Pos;
  SkeletonView::Place(*line, lineRoot->transform(), Vec3(0));
  line->transform()->Position((from->transform()->Position() + to->transform()->Position()) / 2.0f);
  // The step on the board gives the angle: (1, 1) is 45 degrees.
  line->transform()->LocalEulerAngles({0, 0, glm::degrees(std::atan2(float(step.Y()), float(step.X())))});
}

void InitLinkGame::StepBack() {
  // Refers to the chip itself, not to the list's entry, so it outlives pop_back.
  const ChipData& left = *matchList.back();
  matchList.pop_back();
  lineList.pop_back();
  Scale(left, DisplayChipScaleType::Nomal);
  SetChipGray(true);
  bool losesColor = matchList.size() == 1 && matchList[0] && matchList[0]->Color == ColorNone;
  InvokeEach(Hooks::OnSelectNumChange, int32_t(matchList.size()));
  if (losesColor) InvokeEach(Hooks::OnCancelSelectMoreChip);
}

void InitLinkGame::Scale(const ChipData& chip, DisplayChipScaleType type) {
  if (DisplayChipBase* view = displayLevel->GetChip(chip.Pos)) view->PlayTweenScale(type);
}

void InitLinkGame::SetChipGray(bool gray) {
  if (!isGuide) {
    if (gray) displayLevel->SetOtherChipGray(true, LastOf(CtColor), LastOf(CtBonus));
    else displayLevel->SetOtherChipGray(false);
    return;
  }
  // During a guide no other chip is greyed here; only the chain's own are cleared at its end.
  if (gray) return;
  for (const Ref<ChipData>& chip : matchList)
    if (DisplayChipBase* view = chip ? displayLevel->GetChip(chip->Pos) : nullptr) view->SetGray(false);
}

// A finger that was down as the screen was hidden or closed may be gone, and holds nothing any more.
void InitLinkGame::OnEnable() {
  EndPress();
  GiveUp();
}

void InitLinkGame::EndPress() {
  if (std::exchange(pressed, false) && !isGuide) displayLevel->ResumeShowTip();
}

void InitLinkGame::OnPressUp(const Vec3&) {
  EndPress();
  if (matchList.size() >= minLinkCount) Submit();
  else TellGivenUp();
  DropChain();
}

// Ends a chain that no finger has let go: a card was played, or another level has begun, or the board didn't hear the release.
void InitLinkGame::GiveUp() {
  if (matchList.empty()) return;
  TellGivenUp();
  DropChain();
}

void InitLinkGame::TellGivenUp() {
  bool hadColor = matchList.size() == 1 && matchList[0]->Color != ColorNone;
  InvokeEach(Hooks::OnPressUp, isGuide);
  if (hadColor) InvokeEach(Hooks::OnCancelSelectMoreChip);
}

void InitLinkGame::Submit() {
  std::vector<Position> positions;
  std::vector<int32_t> codes;
  for (const Ref<ChipData>& chip : matchList) {
    positions.push_back(chip->Pos);
    // (3, 4) becomes 304. The codes stay distinct while y is below 100.
    codes.push_back(chip->Pos.X() * 100 + chip->Pos.Y());
  }
  // A chain that ends on a bonus chip still gives its last colour chip. Without one the old id
  // stays.
  if (const ChipData* last = LastOf(CtColor)) CurSelectChipId = last->ChipId;
  EColor color;
  int32_t count;
  EBonusType bonus;
  // The board may refuse the chain, and then nobody is told of a cast.
  if (Events::SetLevelSelectPos(ServerLevel(), positions, color, count, bonus))
    InvokeEach(SlgGame::Facade::CardBattle::OnCastNoramlSkillBall, codes, "");
}

void InitLinkGame::DropChain() {
  lineList.clear();
  // Needs the chips still in matchList, which SetChipGray goes through during a guide.
  SetChipGray(false);
  matchList.clear();
}

}  // namespace Assets::AOTAssembly::Game::Link
