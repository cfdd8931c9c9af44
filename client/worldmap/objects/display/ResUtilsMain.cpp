/*
 * Makes and hands out the coloured plates for building rings and flag areas. The first request for
 * a plate clones its materials from an asset, stores them by name in DynamicResMod and registers a
 * pooled object there; later requests only take from that pool. The methods that paint a plate
 * look the materials up by the same names. Three marks tell which sets have been made, and after
 * Dispose the getters give null.
 */
#include "worldmap/objects/display/ResUtilsMain.h"

#include "engine/core/ClearMode.h"
#include "facade/Assets.h"
#include "host/base/Format.h"
#include "host/draw/MeshRenderer.h"
#include "resources/pools/DynamicResMod.h"
#include "worldmap/objects/cities/banner/AllianceFlagUtils.h"
#include "worldmap/objects/territory/MeshRect.h"

namespace SlgGame {

using host::Color;
using host::GameObject;
using host::Material;

namespace {
const std::string kRing = "CastleColliderRing", kFlagArea = "FlagArea", kRoyalFlagArea = "RoyalFlagArea";
const std::string kRed = "CastleColliderRedMat", kGreen = "CastleColliderGreenMat", kGrey = "CastleColliderGreyMat";
constexpr Color kWhite{1, 1, 1, 1};
constexpr int kPoolSize = 16;

// Null without a loader, or where the asset isn't a material.
Material* LoadMaterial(const std::string& name) {
  return Facade::Assets::GetAssetSync ? dynamic_cast<Material*>(Facade::Assets::GetAssetSync(name)) : nullptr;
}

// The first of each name stays.
Material* AddCopy(const std::string& name, const Material& source, std::optional<Color> color) {
  // A known name wins over the new colour, so a colour that varies has to be part of the name, as
  // ColorKey makes it.
  if (auto* known = DynamicResMod::Inst().GetRes(name)) return dynamic_cast<Material*>(known);
  Material* copy = source.Clone();
  if (color) copy->SetColor("_BaseColor", *color);
  DynamicResMod::Inst().AddRes(name, copy);
  return copy;
}

void AddPlate(const std::string& name, Material* material) {
  const std::string meshName = name + "Mesh";
  // The mesh's name stands for the whole plate: while it is known, a second round after Clear
  // registers no second pool.
  if (DynamicResMod::Inst().GetRes(meshName)) return;
  host::Mesh* mesh = GeoLib::MeshRect::CreateRectMesh();
  DynamicResMod::Inst().AddRes(meshName, mesh);
  GameObject* plate = GameObject::Create(name);
  plate->Layer(1);
  plate->AddComponent<host::MeshFilter>()->SharedMesh(mesh);
  auto* renderer = plate->AddComponent<host::MeshRenderer>();
  renderer->SharedMaterial(material);
  renderer->CastShadows(host::ShadowCastingMode::Off);
  DynamicResMod::Inst().InitGameObject(name, plate, kPoolSize);
}

bool MakeRing() {
  Material* source = LoadMaterial("collider_moveCity.mat");
  if (!source) return false;
  AddCopy(kRed, *source, Color{1, 0, 0, 1});
  AddCopy(kGreen, *source, Color{0, 1, 0, 1});
  // The ring's pool starts grey; red and green are only stored for later painting.
  AddPlate(kRing, AddCopy(kGrey, *source, kWhite));
  return true;
}

void MakeFlagArea(const std::string& plate, const std::string& royal, const std::string& unheld) {
  if (Material* source = LoadMaterial("collider_rect.mat")) {
    // With "" this is FlagMyNormalMat, with "Royal" FlagMyNormalRoyalMat, so the two sets stand
    // side by side.
    Material* green = AddCopy("FlagMyNormal" + royal + "Mat", *source, Color{0, 1, 0, 1});
    green->Name("Green");
    AddCopy("FlagEnemyNormal" + royal + "Mat", *source, Color{1, 0, 0, 1})->Name("Red");
    AddPlate(plate, green);
    AddCopy("FlagCommonDot" + royal + "Mat", *source, kWhite);
    AddCopy("OpBuilding" + royal + "Mat", *source, kWhite);
    auto addCity = [&](const Color& color) { AddCopy(ResUtilsMain::ColorKey(color) + royal + "CityMat", *source, color); };
    addCity(kWhite);
    for (const auto& hex : AllianceFlagUtils::AllianceColorSchedule()) {
      auto color = host::ParseColor("#" + std::string(hex));
      // A code that can't be parsed counts as white, whose copy exists already, so nothing is
      // added twice.
      addCity(color ? host::ToColor(*color) : kWhite);
    }
  }
  if (Material* source = LoadMaterial("collider_city.mat")) AddCopy(unheld, *source, {});
}

void Paint(GameObject* plate, const std::string& material) {
  if (auto* renderer = plate ? plate->GetComponent<host::Renderer>() : nullptr)
    renderer->SharedMaterial(dynamic_cast<Material*>(DynamicResMod::Inst().GetRes(material)));
}
}  // namespace

ResUtilsMain& ResUtilsMain::Inst() {
  static ResUtilsMain inst;
  return inst;
}

std::string ResUtilsMain::ColorKey(const Color& color) {
  // Three decimals for each channel: opaque red gives 1.0000.0000.0001.000. Channels of 0.5001 and
  // 0.5004 both give 0.500, so such colours share a material.
  return Format("{0:F3}{1:F3}{2:F3}{3:F3}", color.r, color.g, color.b, color.a);
}

void ResUtilsMain::Dispose() {
  _disposed = true;
  Clear(ClearMode::ForLogin);
}

void ResUtilsMain::Clear(int clearMode) {
  // Lowers the marks only. What DynamicResMod holds isn't touched here, so a new round takes up
  // the old entries if they are still there.
  if (clearMode == ClearMode::ForLogin) _isInitCastleColliderRes = _isInitFlagAreaRes = _isInitRoyalFlagAreaRes = false;
}

GameObject* ResUtilsMain::GetBuildingColliderRing() {
  if (_disposed) return nullptr;
  // Marked only on success, so a ring whose asset failed to load is tried again at the next call.
  if (!_isInitCastleColliderRes) _isInitCastleColliderRes = MakeRing();
  return _isInitCastleColliderRes ? DynamicResMod::Inst().GetGameObject(kRing) : nullptr;
}

GameObject* ResUtilsMain::GetFlagArea() {
  if (_disposed) return nullptr;
  // Marked before the work: unlike the ring, a failed load isn't tried again until Clear lowers
  // the mark.
  if (!std::exchange(_isInitFlagAreaRes, true)) MakeFlagArea(kFlagArea, "", "NoAllianceCityMat");
  return DynamicResMod::Inst().GetGameObject(kFlagArea);
}

GameObject* ResUtilsMain::GetRoyalFlagArea() {
  if (_disposed) return nullptr;
  if (!std::exchange(_isInitRoyalFlagAreaRes, true)) MakeFlagArea(kRoyalFlagArea, "Royal", "NoRoyalCityMat");
  return DynamicResMod::Inst().GetGameObject(kRoyalFlagArea);
}

void ResUtilsMain::ReleaseBuildingColliderRing(GameObject* ring) { DynamicResMod::Inst().ReleaseGameObject(kRing, ring); }
void ResUtilsMain::ReleaseFlagArea(GameObject* area) { DynamicResMod::Inst().ReleaseGameObject(kFlagArea, area); }
void ResUtilsMain::ReleaseRoyalFlagArea(GameObject* area) { DynamicResMod::Inst().ReleaseGameObject(kRoyalFlagArea, area); }

Material* ResUtilsMain::FlagAreaMaterial(const Color& color) {
  const std::string name = "FlagCommonDotMat";
  // Null until the flag area has made this material.
  auto* plain = dynamic_cast<Material*>(DynamicResMod::Inst().GetRes(name));
  return plain ? AddCopy(ColorKey(color) + name, *plain, color) : nullptr;
}

void ResUtilsMain::SeBuildingColliderRingColor(GameObject* ring, eColliderRingColor color) {
  Paint(ring, color == eColliderRingColor::Green ? kGreen : color == eColliderRingColor::Red ? kRed : kGrey);
}

void ResUtilsMain::SeBuildingAreaColliderColor(GameObject* area, eColliderRingColor color) {
  // The grey one is made with the ring.
  if (!_disposed && !_isInitCastleColliderRes) _isInitCastleColliderRes = MakeRing();
  // Green and red come from the flag area's set, the plain one and not the royal.
  Paint(area, color == eColliderRingColor::Green ? "FlagMyNormalMat"
              : color == eColliderRingColor::Red ? "FlagEnemyNormalMat"
                                                 : kGrey);
}

}  // namespace SlgGame
