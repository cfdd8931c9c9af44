/*
 * Plays the puzzle's showcase with a finger and checks the board, the chain held, the chips' skins
 * and the codes cast to the battle. Player turns cells into screen points through the chips'
 * views, so chains are written as board positions. The steps build on each other: the first chain
 * cracks the stone that later links must break, and leaves the bonus that is used up after it. The
 * first board's text is kept to compare with a restart at the end.
 */
#include "facade/CardBattle.h"
#include "host/objects/GameObject.h"
#include "host/testing/Ear.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/states/FSMControl.h"
#include "puzzle/view/InitLinkGame.h"
#include "sample/tour/frame/Tour.h"

using namespace Assets::AOTAssembly::Game::Link;
using host::TouchPhase;
using Chain = std::vector<Position>;

namespace {

const std::string kScreen = "UI-Link.prefab";

// The static helpers fetch the game's singleton on each call and keep no pointer, so they go on
// working when a level is started again. They need the game and its level to exist, which Rest and
// the first wait of the stop see to.
struct Player : host::Tracked {
  explicit Player(sample::Tour& tour) : tour(tour) {}

  static InitLinkGame& Game() { return *InitLinkGame::GetInstance(); }
  static ChessBoard& Board() { return *Game().ServerLevel()->ChessBoard(); }
  static DisplayChipBase& View(Position pos) { return *Game().displayLevel->GetChip(pos); }
  static std::string_view Skin(Position pos) { return View(pos).spine->GetCurrentSkinName(); }

  void Finger(TouchPhase phase, Position pos) { tour.Finger(phase, tour.PointOf(View(pos).Object())); }
  // Leaves the finger down at the last cell. The phase comes from comparing with the first
  // position, not from the index: {1,1}, {1,2}, {2,2}, {1,2} gives Began and three times Moved,
  // but a chain that came back to its first cell would begin anew there.
  void Hold(const Chain& chain) {
    for (Position pos : chain) {
      Finger(pos == chain[0] ? TouchPhase::Began : TouchPhase::Moved, pos);
      tour.Wait(0.1f);
    }
  }
  void Link(const Chain& chain) {
    Hold(chain);
    Finger(TouchPhase::Ended, chain.back());
    Rest();
  }

  // Until the move is over, and each chip shows where it lies.
  void Rest() {
    // Gives the move time to start, as a board that hasn't left its wait state yet would pass the
    // next test at once.
    tour.Wait(0.2f);
    tour.Until("the board rests", [] {
      // The instance and the level are tested first because either may be null while a level
      // loads.
      return InitLinkGame::GetInstance() && Game().ServerLevel() && Game().ServerLevel()->FsmControl->IsWaitState();
    });
    tour.Wait(0.7f);
    for (Cell* cell : Board().Cells()) {
      if (cell->IsEmpty()) continue;
      host::GameObject* shown = View(cell->Pos).Object();
      bool there = shown && glm::distance(host::Vec2(shown->transform()->LocalPosition()),
                                          host::Vec2(SkeletonView::PointOf(cell->Pos, 0))) < 1;
      tour.Check(there && shown->ActiveSelf(), "the chip of " + cell->Pos.ToString() + " shows there");
    }
  }

  // Two chips that can be linked, the first of which passes the test.
  Chain Pair(const std::function<bool(const Cell&)>& test) {
    // The first match in the board's order wins, and slanting neighbours count. Only the first
    // chip has to pass the test; the second merely has to match it. Without a match a failed check
    // records the board's text and the chain comes back empty.
    for (Cell* cell : Board().Cells())
      for (Position pos : cell->Pos.NeighborsWithSlant())
        if (test(*cell) && ChessBoard::CheckChipMatch(cell, Board().GetCell(pos))) return {cell->Pos, pos};
    tour.Check(false, "there is a chain to play on\n" + Game().ServerLevel()->ChessBoardText());
    return {};
  }

  sample::Tour& tour;
};

}  // namespace

STOP(puzzle, "the link puzzle: chains, falls, a bonus, stones, six card skills, hint and guide") {
  Player player(tour);
  std::vector<int32_t> codes;
  // Each cast overwrites the codes, so they hold the latest chain only.
  SlgGame::Facade::CardBattle::OnCastNoramlSkillBall += {&player, [&](const auto& cast, const auto&) { codes = cast; }};
  auto count = [](EChipType type) { return Player::Board().GetChipCount(type); };

  tour.OpenShowcase("Puzzle");
  tour.Until("the new colour opens from the top", [] {
    // Until the game has loaded there is no instance, and the chip may have no spine yet, so both
    // are tested before the skin is read.
    auto* view = InitLinkGame::GetInstance() ? Player::Game().displayLevel->GetChip({2, 5}) : nullptr;
    return view && view->spine && Player::Skin({2, 5}) == "purple";
  });
  tour.Check(Player::Skin({3, 4}) == "PSpurple", "and the row below is still grey");
  tour.Wait(0.15f);
  tour.Picture("opening");
  player.Rest();
  tour.Picture("board");
  const std::string firstBoard = Player::Game().ServerLevel()->ChessBoardText();

  {
    host::Ear ear;
    player.Hold({{1, 1}, {1, 2}, {2, 2}, {1, 2}});
    tour.Check(ear.Level(880, 0.3f) > 0.005f, "each further chip rings");
  }
  // Of the three cells touched, going back to {1,2} drops {2,2} and leaves two.
  tour.Check(Player::Game().MatchList().size() == 2, "dragging back undoes");
  player.Finger(TouchPhase::Moved, {5, 2});
  player.Finger(TouchPhase::Moved, {5, 1});
  // One jump from {1,2} to {5,2} must add {2,2}, {3,2}, {4,2} and {5,2}, which makes six, and
  // {5,1} is the seventh. In the codes below a cell is X * 100 + Y, so {5,1} is 501.
  tour.Check(Player::Game().MatchList().size() == 7, "a fast swipe skips no cell");
  tour.Wait(0.3f);
  tour.Picture("chain");
  player.Finger(TouchPhase::Ended, {5, 1});
  tour.Check(codes == std::vector{101, 102, 202, 302, 402, 502, 501}, "the battle hears of the chain");
  tour.Wait(0.6f);
  tour.Picture("burst");
  tour.Wait(0.65f);
  tour.Picture("falling");
  player.Rest();
  // The bonus lies where the chain ended, and the stone at {3,1} was cracked from its neighbour
  // {3,2}.
  tour.Check(Player::Skin({5, 1}) == "X5" && Player::Skin({3, 1}) == "icon2", "it leaves a bonus, and has cracked the stone");
  tour.Picture("bonus");

  auto besideStone = [](const Cell& cell) { return cell.Pos.IsDirectNeighbors({3, 1}); };
  // Two more links at most, each starting on a direct neighbour of the stone. The cell is read
  // again before each, so the loop ends early once the stone is gone.
  for (int hits = 0; hits < 2 && Player::Board().GetCell(3, 1)->CouldBlockMove(); ++hits) player.Link(player.Pair(besideStone));
  tour.Check(!Player::Board().GetCell(3, 1)->CouldBlockMove(), "the stone has broken");
  // One of the links beside the stone may have used the bonus up already, and then there is none
  // to link.
  if (count(CtBonus)) player.Link(player.Pair([](const Cell& cell) { return cell.HasChipType(CtBonus); }));
  tour.Check(count(CtBonus) == 0, "the bonus has joined a chain");

  for (auto [card, name] : {std::pair(1, "hammer"), {2, "harvest"}, {3, "cross"}, {4, "petrify"}, {5, "dye"}, {6, "gift"}}) {
    std::string before = Player::Game().ServerLevel()->ChessBoardText();
    tour.Tap(kScreen, Format("Cards/Card{0}", card));
    tour.Wait(card == 6 ? 0.95f : 0.45f);
    tour.Picture(name);
    player.Rest();
    tour.Check(Player::Game().ServerLevel()->ChessBoardText() != before, std::string(name) + " changes the board");
  }

  tour.UntilShown("Try this chain", 6);
  tour.Wait(0.75f);
  tour.Picture("hint");

  tour.TapText("Guide");
  Chain guide = Player::Game().displayLevel->longestPath;
  // Three cells are enough to play, and the check on the number of codes relies on this length.
  guide.resize(3);
  // Starts on a cell outside the shortened guide, so the chain must stay empty although its two
  // chips match.
  player.Hold(player.Pair([&](const Cell& cell) { return !std::ranges::count(guide, cell.Pos); }));
  tour.Check(Player::Game().MatchList().empty(), "a guided chain starts on a guide cell only");
  player.Finger(TouchPhase::Ended, guide[0]);
  tour.Check(Player::View(guide[0]).BuffEffectList.size() == 1, "its gems shine more than any stone");
  tour.Picture("guide");
  player.Link(guide);
  tour.Check(codes.size() == 3, "the guided chain is taken");

  // Wins by raising the battle's event directly with all coloured cells, without a finger. The
  // list is built afresh in each round because the board may have changed since the last cast.
  while (!tour.Shows("You win!")) {
    std::vector<int32_t> whole;
    for (const Cell* cell : Player::Board().Cells())
      if (cell->HasChipType(CtColor)) whole.push_back(cell->Pos.X() * 100 + cell->Pos.Y());
    SlgGame::Facade::CardBattle::OnCastNoramlSkillBall(whole, "");
    tour.Wait(1.5f);
  }
  tour.Picture("won");
  tour.UntilShown("200 / 200");

  tour.TapText("Start again");
  player.Rest();
  // Compares with the text taken before the first move, so chips, stones and their places must all
  // come back alike.
  tour.Check(Player::Game().ServerLevel()->ChessBoardText() == firstBoard, "the same seed gives the same board");
  tour.TapText("Next level");
  player.Rest();
  tour.Wait(1.5f);
  tour.Picture("quarry");
  tour.TapText("Next level");
  player.Rest();
  tour.Check(!Player::Board().NeedReshuffle(), "the level without a move was reshuffled");
  tour.LeaveShowcase();
}
