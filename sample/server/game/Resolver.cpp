/*
 * Plays a whole battle at once and records it frame by frame. `Resolve` makes a `Field` and calls
 * `Round` until it reports the last one. In each round the blocks are first entered in the frame,
 * then act one after another, and are counted at the end. Blocks keep their places and numbers
 * between rounds, while `record` points into the present frame only. The armies are fixed; the
 * battle supplies the parties, the place and the seed.
 */
#include "sample/server/game/Resolver.h"

#include <algorithm>
#include <random>

namespace sample {
namespace {

// Rows of sample/config: units.json and battles.json.
enum Unit { Spearmen = 101, Archers = 201, Catapults = 301, Cavalry = 401, Hero = 501, Mecha = 603, Cannon = 702 };
enum Skill { Thrust = 1001, Arrow, Stone = 1004, Bolt, Rockets };
enum Special { None, Blast = 1101, Chain, Bounce, Sprint, Dash, Volley, Grow, Shell, Tower, Rally };
enum CannonAction { Hidden = 1, Charging, Firing };

constexpr int Pace = 220, Close = 260, Far = 760;  // hundredths of the field, which is 1000 by 1500
constexpr int CannonRounds = 5, TowerRounds = 4, ReliefRound = 9, LastRound = 40, Fury = 1;

// One body of troops for the whole battle. It keeps to its lane: only `y` changes, never `x`.
struct Block {
  int id;
  Unit unit;
  int x, y, reach, total, blow;
  Skill skill;
  Special special = None;
  int firstSpecial = 0;  // the round; then every sixth
  int alive = total;
  HBattleUnit* record = nullptr;  // of this round

  // Ids below 10 are the attackers', so a new block's id decides its side.
  bool Attacks() const { return id < 10; }
};

// The order matters: `Round` takes the first block for an attacker and the last for a defender,
// and sends the relief to the first. It is also the order in which blocks act.
std::vector<Block> Muster() {
  return {
      {1, Spearmen, 330, 180, Close, 1200, 60, Thrust},
      {2, Mecha, 600, 180, Close, 1800, 90, Rockets, Grow, 7},
      {3, Cavalry, 900, 180, Close, 800, 55, Thrust, Sprint, 5},
      {4, Archers, 180, -80, Far, 800, 45, Arrow, Volley, 8},
      {5, Catapults, 520, -120, Far, 400, 60, Stone, Blast, 6},
      {6, Hero, 60, 180, Close, 1000, 60, Bolt, Chain, 4},
      {7, Cannon, 800, 300, 0, 1, 220, Stone},
      {11, Spearmen, 330, 1320, Close, 1800, 60, Thrust},
      {12, Spearmen, 620, 1320, Close, 1500, 60, Thrust},
      {13, Cavalry, 900, 1320, Close, 700, 50, Thrust},
      {14, Archers, 260, 1580, Far, 600, 45, Arrow, Bounce, 6},
      {15, Archers, 720, 1580, Far, 600, 45, Arrow},
      {16, Hero, 60, 1320, Close, 900, 55, Bolt, Dash, 9},
  };
}

class Field {
 public:
  explicit Field(const Battle& battle) : battle_(battle), random_(battle.seed) {}

  // False for the last.
  bool Round(int round, HBattleFrame& frame) {
    round_ = round;
    frame.set_battleid(battle_.id);
    frame.set_rounid(round);
    frame.set_direction(battle_.direction);
    Put(battle_.centre, frame.mutable_batpos());
    HBattleArmy &attackers = AddSide(frame, true), &defenders = AddSide(frame, false);
    // All blocks are entered before anyone acts, since a blow is written into its victim's record,
    // which may come later in the order. The places shown are those at the start of the round.
    for (Block& block : blocks_) {
      block.record = (block.Attacks() ? attackers : defenders).add_units();
      Introduce(block);
    }

    // Comes before the test for the end, so the fresh troops count. The spearmen's total goes from
    // 1200 to 1600, and they return even if none were left.
    if (round == ReliefRound) {
      blocks_[0].total += 400;
      blocks_[0].alive += 400;
    }
    // Nobody strikes in the last round: the armies go soon after it, and no blow would find its end.
    const bool goesOn = round < LastRound && !Foes(blocks_.front()).empty() && !Foes(blocks_.back()).empty();
    if (goesOn) {
      // Losses take effect at once: a block wiped out earlier in the round no longer acts. In the
      // first round nobody but the cannon does anything.
      for (Block& block : blocks_)
        if (block.unit == Cannon) Fire(block);
        else if (round > 1 && block.alive > 0) Act(block);
      Strike(*defenders.add_towerskills());
    }
    // Only now are all blows in, the tower's included, so the counts are those at the end of the
    // round.
    for (Block& block : blocks_) Count(block);
    if (!goesOn) frame.set_stop(true);
    return goesOn;
  }

 private:
  const Party& PartyOf(bool attacks) const { return attacks ? battle_.attacker : battle_.defender; }

  HBattleArmy& AddSide(HBattleFrame& frame, bool attacks) const {
    HBattleArmy& side = *frame.add_armys();
    const Party& party = PartyOf(attacks);
    side.set_armyid(party.object);
    side.set_armytype(attacks ? A_MARCH : A_CASTLE);
    side.set_atk(attacks ? 0 : 1);
    side.set_armyname(party.name);
    side.set_alncid(party.alliance);
    side.add_players()->set_playerid(party.player);
    side.add_mapobjs()->set_objid(party.object);
    return side;
  }

  static void At(const Block& block, Vector2Msg* place) {
    place->set_x(block.x);
    place->set_y(block.y);
  }

  static void Introduce(const Block& block) {
    block.record->set_objid(block.id);
    block.record->set_unitid(block.unit);
    At(block, block.record->mutable_pos());
  }

  // A block belongs wholly to one player, so its single minor unit repeats the block's own
  // numbers.
  void Count(const Block& block) const {
    HBattleUnit& unit = *block.record;
    unit.set_alive(block.alive);
    unit.set_total(block.total);
    HBatMinorUnit& own = *unit.add_minors();
    own.set_playerid(PartyOf(block.Attacks()).player);
    own.set_unitid(block.unit);
    own.set_alive(block.alive);
    own.set_total(block.total);
    if (block.unit == Cannon) {
      own.mutable_batgiant()->set_giantmainid("cannon");
      own.mutable_batgiant()->set_ismaingaint(1);
    }
    if (block.unit != Mecha) return;
    HBatMecha& mecha = *own.mutable_batmecha();
    mecha.set_mechaid("steel");
    mecha.set_ismainmecha(1);
    for (const char* piece : {"hammer", "steel_body", "steel_legs", "shield"}) mecha.add_equipid(piece);
  }

  // The nearest first. Nobody aims at a cannon.
  std::vector<Block*> Foes(const Block& of) {
    std::vector<Block*> foes;
    for (Block& block : blocks_)
      if (block.Attacks() != of.Attacks() && block.alive > 0 && block.unit != Cannon) foes.push_back(&block);
    // Blocks at equal distance stay in muster order, which keeps the choice the same on every run.
    std::ranges::stable_sort(foes, {}, [&](Block* foe) { return std::hypot(foe->x - of.x, foe->y - of.y); });
    return foes;
  }

  void Hurt(Block& foe, int source, int skill, int blow) {
    // Between 80 and 120 percent of the blow, rounded down: 45 at 81 percent is 36. It is capped
    // at those alive, so the count never goes below 0. Each blow draws one number, so adding or
    // reordering blows changes the rest of the battle.
    const int damage = std::min(foe.alive, blow * int(80 + random_() % 41) / 100);
    foe.alive -= damage;
    HDamages& entry = *foe.record->add_damages();
    entry.set_objid(source);
    entry.set_skillid(skill);
    entry.set_damage(damage);
  }

  void Act(Block& block) {
    auto foes = Foes(block);
    if (foes.empty()) return;
    // Reach is measured along the lane only. From 180 to a foe at 1320 with reach 260 the gap is
    // 880, four rounds at full pace if the foe stood still. A block that walks doesn't strike in
    // that round.
    if (const int gap = std::abs(foes[0]->y - block.y) - block.reach; gap > 0) {
      // The path is two points, so the place is noted before and after the step.
      At(block, block.record->add_movepaths());
      block.y += std::min(gap, Pace) * (foes[0]->y > block.y ? 1 : -1);
      return At(block, block.record->add_movepaths());
    }
    // The archers' volley, first in round 8, comes again in 14 and 20. If the block is still
    // walking then, that turn is lost.
    const bool special = block.special && round_ >= block.firstSpecial && (round_ - block.firstSpecial) % 6 == 0;
    const int skill = special ? int(block.special) : int(block.skill);
    // The foes are sorted, so this keeps the nearest. The `min` stops the list from growing with
    // null pointers.
    foes.resize(std::min<size_t>(foes.size(), skill == Blast || skill == Volley ? 2 : skill == Bounce ? 3 : 1));
    HBattleSkill& cast = *block.record->add_skills();
    cast.set_objid(block.id);
    cast.set_skillid(skill);
    for (Block* foe : foes) {
      cast.add_targetids(foe->id);
      Hurt(*foe, block.id, skill, block.blow * (special ? 2 : 1));
    }
    // Reached only when the spearmen strike, so neither fury nor cheer shows in a round in which
    // they walk.
    if (block.id == 1) Rage(block);
  }

  // The spearmen's fury glows from two stacks on, and ends with a count of 0.
  void Rage(const Block& block) const {
    HBuff& fury = *block.record->add_buffs();
    fury.set_buffid(Fury);
    // Rounds 6 to 10 give 1 to 5, and from round 11 on it is 0.
    fury.set_cnt(round_ < 11 ? std::max(round_ - 5, 0) : 0);
    if (round_ != ReliefRound) return;
    HBattleSkill& cheer = *block.record->add_skills();
    cheer.set_objid(block.id);
    cheer.set_skillid(Rally);
    cheer.add_targetids(block.id);
  }

  void Fire(const Block& cannon) {
    const auto foes = Foes(cannon);
    const int charged = round_ % CannonRounds;
    HCannonSkill& shot = *cannon.record->add_cannonshowskill();
    shot.set_skillid(Shell);
    shot.set_totalcd(CannonRounds);
    shot.set_curcd(charged);
    // Round 4 shows charging and round 5 firing; rounds 1 to 3 are hidden.
    shot.set_actiontype(charged == CannonRounds - 1 ? Charging : round_ >= CannonRounds && charged < 2 ? Firing : Hidden);
    // The round after a shot, such as 6, also counts as firing but has no target, so its entry is
    // removed again. The same happens when a shot is due and no foe is left.
    if (charged != 0 || foes.empty()) return shot.actiontype() == Firing ? cannon.record->clear_cannonshowskill() : void();
    // Aims at the farthest foe, unlike the blocks and the tower.
    shot.add_targetids(foes.back()->id);
    Hurt(*foes.back(), cannon.id, Shell, cannon.blow);
  }

  // The tower has no block of its own: it hits the attacker nearest to the defenders' last block,
  // in rounds 4, 8, 12 and so on. Its blows carry the source id 0.
  void Strike(HTowerSkills& tower) {
    const auto foes = Foes(blocks_.back());
    tower.set_skillid(Tower);
    tower.set_totalcd(TowerRounds);
    tower.set_curcd(round_ % TowerRounds);
    if (tower.curcd() != 0 || foes.empty()) return;
    tower.add_targetids(foes[0]->id);
    Hurt(*foes[0], 0, Tower, 70);
  }

  // Only a reference, so the battle must outlive the field.
  const Battle& battle_;
  std::mt19937 random_;
  std::vector<Block> blocks_ = Muster();
  int round_ = 0;
};

}  // namespace

HBattleReport Resolve(const Battle& battle) {
  HBattleReport report;
  report.set_battleid(battle.id);
  for (const Party* party : {&battle.attacker, &battle.defender}) {
    HBattlePlayerData& player = *report.add_playerdatas();
    player.set_playerid(party->player);
    player.set_enterrounid(1);
    player.set_isatk(party == &battle.attacker);
  }
  Field field(battle);
  // A frame is added before each round is played, so the last one, marked as the stop, is in the
  // report too. `LastRound` bounds the loop at 40 frames.
  for (int round = 1; field.Round(round, *report.add_frames());) ++round;
  return report;
}

}  // namespace sample
