#pragma once
// Ground with relief: a height every half unit, in blocks of 16 by 16. The world map itself is flat and reads none of it.
#include <span>
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "util/codecs/BitField256.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

class HeightDataCompressed : public host::DataAsset {
  DESCRIBE(HeightDataCompressed, host::DataAsset)

 public:
  static constexpr int BLOCKSIZE = 16, MAX_BLOCK_COUNT = 63001, MAX_INDEX = 65535;
  static constexpr int ELEMENT_INDEX_BITSIZE = 1, ELEMENT_EXTEND_BITSIZE = 4;

  struct BlockData {
    ::Utils::BitField256 ElementIndexes;  // the samples, column + 16 row, that have a code of their own; the others have the first
    int32_t ExtendDataOffset = 0;         // the bit at which these begin: 4 bits of width, then one index of that width each
    int16_t BaseValue = 0;                // added to each index
    int16_t CodeValueIndex = 0;           // from 1 on: that of all its samples

    void Fields(host::FieldList& f);
  };

  std::vector<int16_t> CodeValueTable;  // hundredths above the base height
  int32_t BlockWidth = 0, BlockHeight = 0;
  // Row by row: an index into Blocks, or MAX_BLOCK_COUNT and the index of the code that all samples have.
  std::vector<uint16_t> BlockIndexes;
  std::vector<BlockData> Blocks;
  std::vector<uint32_t> ExtendBlockData;

  // Whether every index leads somewhere.
  bool IsSound() const;
  void Fields(host::FieldList& f) override;
};

// For jobs: good as long as the record that it was taken from stays as it is.
struct HeightDataNativePtr {
  int32_t IsValid = 0, BlockWidth = 0, BlockHeight = 0;
  const int16_t* CodeValueTable = nullptr;
  const uint16_t* BlockIndexes = nullptr;
  const HeightDataCompressed::BlockData* Blocks = nullptr;
  const uint32_t* ExtendBlockData = nullptr;
  uint32_t ExtendBlockDataLength = 0;
};

// A copy that outlasts its asset.
struct HeightDataNative {
  int32_t IsValid = 0, BlockWidth = 0, BlockHeight = 0;
  std::vector<int16_t> CodeValueTable;
  std::vector<uint16_t> BlockIndexes;
  std::vector<HeightDataCompressed::BlockData> Blocks;
  std::vector<uint32_t> ExtendBlockData;

  // A broken asset is logged and leaves it invalid.
  void Initialized(const HeightDataCompressed& asset);
  void Dispose() { *this = {}; }
  HeightDataNativePtr GetNativePtr() const;
};

struct HeightUtil {
  static constexpr float FResolution = 0.5f, FResolutionInv = 2, FBlockSize = 16, FBlockSizeInv = 0.0625f, FWorldSize = 1400;
  static constexpr float FBaseHeight = 100, FHeightUnit = 0.01f, FDefaultHeight = 105, FTerrainHeight = 100, FDataWidth = 3601;
  static constexpr int IBlockSIze = 16;

  // Blended between the samples of one block. The default height outside the data.
  static float GetHeight(float x, float z, const HeightDataNative& heightData);
  // Jobs take the ground as flat.
  static float GetHeight(float x, float z, const HeightDataNativePtr& heightData) { return FDefaultHeight; }

  static int16_t ReadCompressedHeightDataValue(int blockIndex, int localIndex, const HeightDataNativePtr& heightData);
  static int16_t ReadCompressedHeightDataValue(int blockIndex, int localIndex, const HeightDataNative& heightData) {
    return ReadCompressedHeightDataValue(blockIndex, localIndex, heightData.GetNativePtr());
  }
};

// The heights of the world map. It is flat, so there is nothing to load or to free.
class BigSceneHeightDataMgr {
 public:
  static constexpr const char* CompressedHeightDataAssetName = "HeightData_0_0.asset";
  static struct HeightDataNative HeightDataNative;
  static BigSceneHeightDataMgr& Inst();

  bool LoadHeightData(const std::string& assetName) { return true; }
  float GetHeight(float x, float z) const { return BigMapConst::BaseGroundHeight; }
  bool GetHeight(float x, float z, float& height) const {
    height = GetHeight(x, z);
    return true;
  }
  void CreateEditorTestHeightData() {}
  void Dispose() {}
};

}  // namespace Velkin::BigSceneFx
