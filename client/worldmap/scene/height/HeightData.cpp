/*
 * Looks up ground heights in compressed blocks of samples. An asset is checked in full when
 * `Initialized` copies it, and the decoding afterwards relies on that and checks no index.
 * `GetHeight` finds the block and the samples around a point, has each decoded through the pointer
 * view, and blends them.
 */
#include "worldmap/scene/height/HeightData.h"

#include <algorithm>

#include "engine/core/D.h"
#include "worldmap/scene/height/BitStreamUtil.h"

namespace Velkin::BigSceneFx {
namespace {
using Data = HeightDataCompressed;
constexpr int kSamples = Data::BLOCKSIZE * Data::BLOCKSIZE;

// Entries from 63001 to 65534 name a code: 63002 is code 1. 65535 is treated as an index into the
// blocks, and so fails the check unless there are that many.
bool IsUniform(int entry) { return entry >= Data::MAX_BLOCK_COUNT && entry != Data::MAX_INDEX; }
}  // namespace

REGISTER(HeightDataCompressed);

void HeightDataCompressed::BlockData::Fields(host::FieldList& f) {
  std::vector<uint8_t> marked;
  for (int i = 0; i < kSamples; ++i)
    if (ElementIndexes.GetBit(i)) marked.push_back(uint8_t(i));
  f("ElementIndexes", marked);
  // The field list may have put other samples into `marked`, so the old bits must go first or they
  // would mix with the new ones.
  ElementIndexes = {};
  for (uint8_t sample : marked) ElementIndexes.SetBit(sample, true);
  f("ExtendDataOffset", ExtendDataOffset);
  f("BaseValue", BaseValue);
  f("CodeValueIndex", CodeValueIndex);
}

void HeightDataCompressed::Fields(host::FieldList& f) {
  f("CodeValueTable", CodeValueTable);
  f("BlockWidth", BlockWidth);
  f("BlockHeight", BlockHeight);
  f("BlockIndexes", BlockIndexes);
  f("Blocks", Blocks);
  f("ExtendBlockData", ExtendBlockData);
}

bool HeightDataCompressed::IsSound() const {
  auto coded = [&](int index) { return size_t(index) < CodeValueTable.size(); };
  auto readable = [&](const BlockData& block) {
    if (block.CodeValueIndex >= 1) return coded(block.CodeValueIndex);
    // The count leaves out the bit it is given, so bit 255 is added by itself.
    int marked = block.ElementIndexes.CountBitsBelow(kSamples - 1) + block.ElementIndexes.GetBit(kSamples - 1);
    // A negative offset turns into a huge unsigned number and fails here too.
    if (marked && size_t(block.ExtendDataOffset) >= ExtendBlockData.size() * 32) return false;
    for (int i = 0; i < marked; ++i)
      if (!coded(BitStreamUtil_Native::ReadCodeIndex(ExtendBlockData, block.ExtendDataOffset, i) + block.BaseValue)) return false;
    return true;
  };
  // Code 0 must exist because unmarked samples read it.
  return coded(0) && BlockWidth > 0 && BlockHeight > 0 && BlockIndexes.size() == size_t(BlockWidth) * size_t(BlockHeight) &&
         std::ranges::all_of(
             BlockIndexes,
             [&](int entry) { return IsUniform(entry) ? coded(entry - MAX_BLOCK_COUNT) : size_t(entry) < Blocks.size(); }) &&
         std::ranges::all_of(Blocks, readable);
}

void HeightDataNative::Initialized(const HeightDataCompressed& asset) {
  // Comes before the check, so that a broken asset doesn't leave the previous heights in use.
  Dispose();
  if (!asset.IsSound()) return VlkGame::D::Error("[HeightDataNative.Initialized] {0} is broken", asset.Name());
  *this = {1, asset.BlockWidth, asset.BlockHeight, asset.CodeValueTable, asset.BlockIndexes, asset.Blocks, asset.ExtendBlockData};
}

HeightDataNativePtr HeightDataNative::GetNativePtr() const {
  auto first = [](const auto& list) { return list.empty() ? nullptr : list.data(); };
  return {IsValid,
          BlockWidth,
          BlockHeight,
          first(CodeValueTable),
          first(BlockIndexes),
          first(Blocks),
          first(ExtendBlockData),
          uint32_t(ExtendBlockData.size())};
}

int16_t HeightUtil::ReadCompressedHeightDataValue(int blockIndex, int localIndex, const HeightDataNativePtr& data) {
  int entry = data.BlockIndexes[blockIndex];
  if (IsUniform(entry)) return data.CodeValueTable[entry - Data::MAX_BLOCK_COUNT];
  const Data::BlockData& block = data.Blocks[entry];
  if (block.CodeValueIndex >= 1) return data.CodeValueTable[block.CodeValueIndex];
  if (!block.ElementIndexes.GetBit(localIndex)) return data.CodeValueTable[0];
  // Only marked samples have an index in the stream, so a sample's place there is the number of
  // marked ones before it. With 1 and 255 marked, sample 255 takes the second index.
  int code = BitStreamUtil_Native::ReadCodeIndex({data.ExtendBlockData, data.ExtendBlockDataLength}, block.ExtendDataOffset,
                                                 block.ElementIndexes.CountBitsBelow(localIndex));
  return data.CodeValueTable[code + block.BaseValue];
}

float HeightUtil::GetHeight(float x, float z, const HeightDataNative& heightData) {
  // Written as a negation so that NaN, which fails the comparisons, ends here as well.
  if (!heightData.IsValid || !(x >= 0 && x < FWorldSize && z >= 0 && z < FWorldSize)) return FDefaultHeight;
  Vec2 at = Vec2(x, z) * FResolutionInv;
  // Point (9, 3) is at sample (18, 6), which is sample (2, 6) of block (1, 0). `high` stops at 15,
  // so the blend never reads the next block, and beyond sample 15 the height stays constant along
  // that axis.
  Int2 block = Int2(at) / IBlockSIze, low = Int2(at) % IBlockSIze, high = glm::min(low + 1, IBlockSIze - 1);
  if (block.x >= heightData.BlockWidth || block.y >= heightData.BlockHeight) return FDefaultHeight;
  HeightDataNativePtr data = heightData.GetNativePtr();
  auto sample = [&](int column, int row) {
    return FBaseHeight +
           ReadCompressedHeightDataValue(block.x + block.y * data.BlockWidth, column + row * IBlockSIze, data) * FHeightUnit;
  };
  Vec2 part = glm::fract(at);
  auto along = [&](int column) { return std::lerp(sample(column, low.y), sample(column, high.y), part.y); };
  return std::lerp(along(low.x), along(high.x), part.x);
}

struct HeightDataNative BigSceneHeightDataMgr::HeightDataNative;

BigSceneHeightDataMgr& BigSceneHeightDataMgr::Inst() {
  static BigSceneHeightDataMgr manager;
  return manager;
}

}  // namespace Velkin::BigSceneFx
