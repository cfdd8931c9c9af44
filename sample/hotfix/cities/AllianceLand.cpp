/*
 * Draws an alliance's land as it grows: Update plants the flags of a fixed table one after
 * another, and each adds a square of 9 by 9 cells to the region, whose border is then renewed. For
 * friends the border is a tile map fed with a map of the cells outside, for others an edge mesh.
 * Prefab instances are made through Show, which records them for the destructor to release.
 */
#include "sample/hotfix/cities/AllianceLand.h"

#include "facade/Assets.h"
#include "host/base/Clock.h"
#include "host/draw/Material.h"
#include "host/draw/Renderer.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/MapModMain.h"
#include "worldmap/objects/territory/TerritoryMod.h"

namespace SlgGame::Hotfix {

using host::Vec3;

namespace {

constexpr int64_t kFriends = 1;
constexpr float kCell = 1, kSecondsAFlag = 2;
constexpr int kFlagReach = 4;                                         // cells to each side
constexpr glm::ivec2 kFlags[] = {{-3, 1}, {-7, 7}, {4, -3}, {1, 8}};  // cells from the point

std::shared_ptr<const GeoLib::CellConfig> Cells() {
  return std::make_shared<GeoLib::CellConfig>(kCell, GeoLib::CellTexCfg::Normal());
}

// The colour goes into a property block, so the material shared with other instances keeps its
// own.
void Draw(host::GameObject& object, host::Mesh* mesh, const host::Color& color) {
  object.GetComponent<host::MeshFilter>()->SharedMesh(mesh);
  host::PropertyBlock block;
  block.SetColor("_Color", color);
  object.GetComponent<host::Renderer>()->SetPropertyBlock(&block);
}

}  // namespace

AllianceLand::AllianceLand(const Vec3& point, int64_t alliance, const std::string& banner)
    : point_(point), friends_(alliance == kFriends), tiles_(Cells(), 4), cells_(Cells(), 4) {
  host::Color inner;
  TerritoryMod::FromtMapColorIdGetColor(int32_t(alliance), inner, color_);
  banner_.Recv(banner);
  // x and z are 0 because the regions are in the map's own cells, not relative to the point.
  border_ = Show(friends_ ? "BorderTiles.prefab" : "BorderCells.prefab", {0, point.y + 0.06f, 0});
  range_.Radius(2.8f);
  range_.LineWidth(0.12f);
  range_.Step(8);
  range_.Dotted(true);
  if (host::GameObject* ring = Show("RangeRing.prefab", point + Vec3(0, 0.08f, 0)))
    Draw(*ring, range_.GenerateMesh(), host::Color());
}

AllianceLand::~AllianceLand() {
  // Disposed first, while the models they were set up on still exist.
  for (auto& flag : flags_) flag.Dispose();
  for (auto& [name, object] : shown_)
    if (object) Facade::Assets::ReleaseInstanceAsset(name, object);
}

host::GameObject* AllianceLand::Show(const char* name, const Vec3& place) {
  auto* object = dynamic_cast<host::GameObject*>(Facade::Assets::InstantiateSync(name));
  if (object) {
    shown_.emplace_back(name, object);
    object->transform()->Position(place);
  }
  return object;
}

void AllianceLand::Update() {
  // nextFlag_ starts at 0, so the first flag comes with the first Update. Without the border's
  // prefab none is planted, as PlantFlag and LayTiles use border_ unchecked.
  if (border_ && flags_.size() < std::size(kFlags) && host::Clock::Time() >= nextFlag_) PlantFlag();
  if (tiles_.TileMap) tiles_.TileMap->Update(MapModMain::Inst().MapLod < 3, 0);
}

void AllianceLand::PlantFlag() {
  nextFlag_ = host::Clock::Time() + kSecondsAFlag;
  // The number of flags so far picks the offset, so it must be read before emplace_back. For a
  // point at x 100.4, z 50.7 the first flag gets cell (97, 51), its model stands at (97.5, 51.5),
  // and its land covers 93 to 101 by 47 to 55. A missing model still counts as a flag and takes
  // land.
  const glm::ivec2 cell = glm::ivec2(point_.x / kCell, point_.z / kCell) + kFlags[flags_.size()];
  AllianceFlagModelProcessor& flag = flags_.emplace_back();
  if (host::GameObject* model = Show("LandFlag.prefab", {(cell.x + 0.5f) * kCell, point_.y, (cell.y + 0.5f) * kCell})) {
    model->transform()->LocalScale(Vec3(0.7f));
    flag.InitFlagRoot(model->transform()->Find("flag")->gameObject());
    flag.SetAllianceFlag(banner_.ModelFrameImg(), banner_.ModelBgImg(), banner_.ModelIconImg(), banner_.BgColor());
  }

  const GeoLib::CelledRegion region = GeoLib::CelledRegion{0, cell.x, cell.y, 1, 1}.Extend(kFlagReach);
  if (friends_) {
    tiles_.AddRegion(region);
    return LayTiles();
  }
  cells_.AddRegion(region);
  Draw(*border_, (cells_.Mesh() ? cells_.Mesh() : cells_.CreateMesh())->GenerateEdgeMesh(true), color_);
}

void AllianceLand::LayTiles() {
  constexpr int kHalf = 16, kSide = 2 * kHalf;
  // The window spans -16 to 15 cells about the point. The present flags reach from -11 to 12 with
  // their land; one placed farther out could be cut off.
  const glm::ivec2 corner = glm::ivec2(point_.x / kCell, point_.z / kCell) - kHalf;
  std::vector<uint8_t> outside;
  for (int x = 0; x < kSide; ++x)
    for (int z = 0; z < kSide; ++z) outside.push_back(!tiles_.ContainsCell(corner.x + x, corner.y + z));
  // Later flags change just the bits; origin, colour and material were set with the first.
  if (tiles_.TileMap) return tiles_.TileMap->SetBitMap(outside);

  const Vec3 first((corner.x - 0.5f) * kCell, border_->transform()->Position().y, (corner.y - 0.5f) * kCell);
  auto& map = *(tiles_.TileMap = std::make_unique<VkTileMap3D::TileMap>(outside, kCell, first, kSide, kSide));
  const host::Material* material = border_->GetComponent<host::Renderer>()->SharedMaterial();
  map.SetColor(color_);
  map.SetMaterial(material);
  map.SetNearMaterial(material);
  map.SetEdgeWidth(0.2f);
}

}  // namespace SlgGame::Hotfix
