/*
 * Decides which chip id comes next when the board is refilled. Presets for the column come first,
 * then the queue of rare colours, then the main queue, which takes in the freshly shuffled pool
 * whenever it runs empty. Draws from the main queue are counted, and at set counts the board is
 * scanned for colours to put in the colour queue. Shuffles use the level's random source, so the
 * order of calls affects the chips that follow.
 */
#include "puzzle/refill/BirthQueue.h"

#include "puzzle/basics/LevelConf.h"
#include "puzzle/basics/LevelRandom.h"
#include "puzzle/basics/LinkGlobalConfig.h"
#include "puzzle/board/ChessBoard.h"
#include "puzzle/level/Level.h"
#include "puzzle/refill/BirthSetting.h"

namespace Assets::AOTAssembly::Game::Link {
namespace {

// In single precision all the way, as the servers count.
struct PoolPlan {
  explicit PoolPlan(const PBChessboardSetting& setting) {
    uint32_t total = 0;
    int32_t colors = 0;
    for (PBChipInfo* chip : setting.ChipWeightsList()) {
      total += chip->Weight();
      colors += chip->Weight() != 0;
    }
    for (PBChipInfo* chip : setting.ChipWeightsList())
      if (chip->Weight()) shares[chip->ChipId()] = float(chip->Weight()) / float(int32_t(total));
    // Weights 3, 3 and 4 with a length index of 10 make 3 colours, a length of 30 and 9, 9 and 12
    // copies. A chip of weight 0 adds neither to the length nor to the pool.
    length = float(host::WrapMul(setting.QueueLengthIndex(), colors));
  }
  int32_t Copies(float share) const { return std::max(0, host::RoundToInt(share * length)); }

  BirthQueue::Shares shares;
  float length;
};

EChipType TypeOf(const PBCellLayer& layer) {
  TableLink_Chip* row = LevelController::GetChipData(layer.ChipId());
  return row ? row->ChipType() : CtNone;
}

}  // namespace

BirthQueue::BirthQueue(Level* owner, PBChessboardSetting* setting)
    : Owner(owner), chessboardDropSetting(setting), _colorAddInterval(std::max(setting->ColorAddInterval(), 1)) {
  // One entry for each weighted chip, even where its row is missing, since NextChipId_imp compares
  // the size of this list with the number of excluded chips.
  for (PBChipInfo* chip : setting->ChipWeightsList()) {
    TableLink_Chip* row = LevelController::GetChipData(chip->ChipId());
    if (chip->Weight()) ValidColorList.push_back(row ? EColor(row->color) : ColorNone);
  }
  PoolPlan plan(*setting);
  for (auto [chipId, share] : plan.shares) chipPool.insert(chipPool.end(), size_t(plan.Copies(share)), chipId);
  chipsDesignPercent = std::move(plan.shares);
  FillChipQueue();
}

int64_t BirthQueue::PoolSize(const PBChessboardSetting& setting) {
  PoolPlan plan(setting);
  int64_t size = 0;
  for (auto [chipId, share] : plan.shares) size += plan.Copies(share);
  return size;
}

void BirthQueue::FillChipQueue(bool) {
  Owner->Random()->ShuffleArray(chipPool);
  chipQueue.insert(chipQueue.end(), chipPool.begin(), chipPool.end());
}

void BirthQueue::InitCustomChipQueue(List<PBCell*> birthList) {
  dicBirthCacheQueue.clear();
  for (PBCell* cell : birthList) {
    if (!cell->CellLayerList().empty())
      if (EChipType type = TypeOf(*cell->CellLayerList()[0]); type != CtColor && type != CtInitRandom) return;
    if (cell->Pos()) dicBirthCacheQueue[cell->Pos()->X()].push_back(cell);
  }
  for (auto& [x, column] : dicBirthCacheQueue) std::ranges::stable_sort(column, {}, [](PBCell* cell) { return cell->Pos()->Y(); });
}

bool BirthQueue::NextChipId(const PBCellPos* birthPos, std::span<const uint32_t> excludeChips, uint32_t& chipId, uint32_t& grade) {
  chipId = grade = 0;
  if (birthPos && NextPreset(*birthPos, chipId)) return true;
  // Draws from the colour queue don't raise the count, so without last_acquire_count the same
  // count would start a new scan at each call. With an interval of 5 the scans come at 5, 10 and
  // so on, once each.
  if (chessboardDropSetting->RatioOffsetDown() > 0 && _acquireChipCount != 0 && _acquireChipCount != last_acquire_count &&
      _acquireChipCount % _colorAddInterval == 0) {
    last_acquire_count = _acquireChipCount;
    ModifyColorQueue();
  }
  return NextChipId_imp(excludeChips, chipId);
}

bool BirthQueue::NextPreset(const PBCellPos& birthPos, uint32_t& chipId) {
  auto column = dicBirthCacheQueue.find(birthPos.X());
  if (column == dicBirthCacheQueue.end() || column->second.empty()) return false;
  List<PBCellLayer*> layers = column->second.front()->CellLayerList();
  column->second.pop_front();
  // A preset without layers has used up its turn, and the caller goes on to the queues.
  if (layers.empty()) return false;
  chipId = TypeOf(*layers[0]) == CtInitRandom ? Owner->BirthSetting->DrawInitRandom(*layers[0]) : layers[0]->ChipId();
  return true;
}

bool BirthQueue::NextChipId_imp(std::span<const uint32_t> excludeChips, uint32_t& chipId) {
  if (chipPool.empty()) {
    if (!std::exchange(toldEmpty_, true)) D::Error("Level {0} has no chips to refill with", Owner->Data()->LevelId());
    return false;
  }
  auto excluded = [&](uint32_t id) { return std::ranges::find(excludeChips, id) != excludeChips.end(); };
  for (;;) {
    if (chipQueue.empty()) FillChipQueue();
    std::deque<uint32_t>& queue = colorQueue.empty() ? chipQueue : colorQueue;
    chipId = queue.front();
    // An excluded chip is dropped, not put back; the next round of the pool brings its id again.
    queue.pop_front();
    if (!excluded(chipId)) {
      _acquireChipCount = host::WrapAdd(_acquireChipCount, int32_t(&queue == &chipQueue));
      return true;
    }
    if (excludeChips.size() >= ValidColorList.size()) return false;
    // A colour with a weight may still be too rare for the pool.
    if (colorQueue.empty() && std::ranges::all_of(chipPool, excluded)) return false;
  }
}

int32_t BirthQueue::ScanChessboardColor(std::map<EColor, int32_t>& colorCount) const {
  int32_t total = 0;
  for (Cell* cell : Owner->ChessBoard()->AllCells()) {
    ICellChip* chip = cell ? cell->FirstChip() : nullptr;
    if (chip && chip->Color() != ColorNone) {
      ++total;
      ++colorCount[chip->Color()];
    }
  }
  return total;
}

void BirthQueue::ModifyColorQueue() {
  std::map<EColor, int32_t> colorCount;
  // Chips without a colour are left out of the total. The minimum of 1 keeps the division defined
  // on a board without colours, where each part becomes 0.
  auto total = float(std::max(1, ScanChessboardColor(colorCount)));
  for (auto [chipId, share] : chipsDesignPercent) {
    float part = float(colorCount[LevelConf::GetInstance().GetChipColor(chipId)]) / total;
    // With a ratio of 0.1, 3 red chips among 40 give 0.075, so a red chip is queued, unless its id
    // is waiting there already.
    if (part < chessboardDropSetting->RatioOffsetDown() && !std::ranges::count(colorQueue, chipId)) colorQueue.push_back(chipId);
  }
}

int32_t BirthQueue::getNextDiff(uint32_t chip, int32_t si2, int32_t count) const {
  // For count 5 and si2 3 the places tried are 4, 0, 1 and 2, never si2 itself. The 64-bit sum
  // can't overflow.
  for (int32_t step = 1; step < count; ++step)
    if (auto index = int32_t((int64_t(si2) + step) % count); chipPool.at(size_t(index)) != chip) return index;
  return -1;
}

bool BirthQueue::operator==(const BirthQueue& other) const {
  // Presets compare as pointers, so they are equal only where both queues hold the same cell
  // objects.
  auto state = [](const BirthQueue& queue) {
    return std::tie(queue.chipPool, queue.chipQueue, queue.colorQueue, queue._acquireChipCount, queue.last_acquire_count,
                    queue.dicBirthCacheQueue);
  };
  return state(*this) == state(other);
}

}  // namespace Assets::AOTAssembly::Game::Link
