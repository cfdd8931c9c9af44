#pragma once
#include <optional>
#include <vector>

#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/light/Environment.h"
#include "host/objects/DataAsset.h"

// The textures of one entry of the scene's lightmaps.
struct CustomLightmapData {
  CustomLightmapData() = default;
  explicit CustomLightmapData(const host::LightmapData* lightmap);

  Ref<host::Texture> LightmapColor, LightmapDir, ShadowMask;

  bool IsA(const host::LightmapData& lightmap) const { return Equals(CustomLightmapData(&lightmap)); }
  bool IsNull() const { return !LightmapColor && !LightmapDir && !ShadowMask; }
  std::optional<host::LightmapData> GetLightmapData() const;
  bool Equals(const CustomLightmapData& other) const;
  bool operator==(const CustomLightmapData& other) const { return Equals(other); }
  void Fields(host::FieldList& f);
};

struct MeshLightmapData {
  host::Vec4 LightmapScaleOffset{1, 1, 0, 0};
  CustomLightmapData LightmapData;

  void Fields(host::FieldList& f);
};

struct BakingData {
  host::LightmapBakeType lightmapBakeType = host::LightmapBakeType::Realtime;
  host::MixedLightingMode mixedLightingMode = host::MixedLightingMode::Shadowmask;
  bool isBaked = false;

  void Fields(host::FieldList& f);
};

struct EnvData {
  host::Color subtractiveShadowColor{0, 0, 0, 1};

  void Fields(host::FieldList& f);
};

// The baked light of one template.
class CustomLightMapDataMap : public host::DataAsset {
  DESCRIBE(CustomLightMapDataMap, host::DataAsset)

 public:
  std::vector<MeshLightmapData> LightMapDatas;  // as the loader's renderers
  BakingData mainLightData;
  EnvData envData;

  void Fields(host::FieldList& f) override;
};

// While it is enabled, its template's lightmaps are among the scene's. Objects with the same textures share an entry.
class LightMapDataLoader : public host::Component {
  DESCRIBE(LightMapDataLoader, host::Component)

 public:
  std::vector<Ref<host::MeshRenderer>> renders;

  CustomLightMapDataMap* Asset() const { return asset; }
  void Asset(CustomLightMapDataMap* data) { asset = data; }
  // For when somebody has replaced the scene's lightmaps.
  void RefreshLM() { Apply(false); }
  // Forgets who uses what.
  static void Clear();

  void Fields(host::FieldList& f) override {
    f("asset", asset);
    f("renders", renders);
  }

 protected:
  void Awake() override;
  void OnEnable() override { Apply(true); }
  void OnDisable() override;

 private:
  void Apply(bool counts);

  Ref<CustomLightMapDataMap> asset;
  std::vector<CustomLightmapData> lightmapDatas;  // that it is counted for
  std::vector<Ref<host::Light>> lights;
};
