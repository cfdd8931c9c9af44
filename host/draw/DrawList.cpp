/*
 * Gathers what a camera or a shadow view shows and puts it in drawing order. Clear sets the view
 * and light, then Collect has renderers, batches and instanced draws add themselves, and sorts at
 * the end. Each of them calls a Begin, which fixes layer, order, distance, properties and light,
 * and then adds items that take these over. An item keeps the data while a small 64-bit key with
 * its index is what gets sorted, so items never move in the sort.
 */
#include "host/draw/DrawList.h"

#include <algorithm>
#include <bit>
#include <numeric>
#include <stdexcept>

#include "host/base/Clock.h"
#include "host/draw/BatchGroup.h"
#include "host/draw/DrawSteps.h"
#include "host/draw/Graphics.h"
#include "host/draw/Renderer.h"
#include "host/draw/ShaderVariant.h"
#include "host/draw/light/SceneLight.h"
#include "host/objects/GameObject.h"

namespace host {
namespace {

// Sorting layer 8 bits, order 16, queue 13; then opaque things side by side with their like, others from far to near.
constexpr int kQueueShift = 27;
// A distance fills the low 26 bits, and kByMaterial is the bit above them, so a key with it sorts
// after any distance in the same queue.
constexpr uint32_t kFarthest = 0x3ffffff, kByMaterial = kFarthest + 1;

// Scene objects lie scattered in memory: asked for ahead of time, they are there when their turn comes.
constexpr size_t kAhead = 6;
// Only a hint to the processor. Entries of the list can be without a renderer, and those are
// passed over.
void FetchAhead(const Renderer::Listed& one) {
  auto fetch = [](const void* thing, int lines) {
    for (int line = 0; line < lines; ++line) __builtin_prefetch(static_cast<const char*>(thing) + line * 64);
  };
  if (!one.renderer) return;
  fetch(one.renderer, 5);
  fetch(one.object, 3);
  fetch(&one.transform->LocalPosition(), 2);
}

}  // namespace

void DrawList::Clear(const View& view, const SceneLight* light) {
  view_ = view;
  light_ = light;
  frame_ = Clock::FrameCount();
  Mat4 projection = view.projection;
  // Whatever stands between the sun and the view casts a shadow into it.
  if (view.forShadows) {
    // A depth d becomes 1 - (1 - d) / 1000: 1 stays 1 and -1 becomes 0.998. The far side stays put
    // while the near side moves a thousand times as far out. Only the test of sight uses this;
    // view_ keeps the real projection.
    projection[3].z = 1 - (1 - projection[3].z) * 1e-3f;
    projection[2].z *= 1e-3f;
  }
  sight_ = {view.view, projection};
  items_.clear();
  keys_.clear();
  chosen_.clear();
  // Entry 0 is the light of things that have nothing special, and LightUp needs an entry to
  // compare with.
  lits_.assign(1, {});
  corners_ = 0;
  lit_ = 0;
  // Without a light a camera's list is plain, and LitBy isn't called then; that is why it may use
  // light_ without a test.
  plain_ = !view.forShadows && (!light || light->IsPlain());
  needsBoxes_ = !view.forShadows && light && light->HasLamps();
}

void DrawList::Collect() {
  // Goes first, as the loop below leaves out renderers by otherLevel_.
  LodGroup::ChooseAll(view_.lod);
  const std::vector<Renderer::Listed>& renderers = Renderer::All();
  for (size_t i = 0; i < renderers.size(); ++i) {
    if (i + kAhead < renderers.size()) FetchAhead(renderers[i + kAhead]);
    Renderer* renderer = renderers[i].renderer;
    if (renderer && view_.Shows(renderers[i].object->Layer(), renderer->CastShadows()) && !renderer->otherLevel_)
      renderer->Collect(*this);
  }
  BatchGroup::CollectAll(*this);
  CollectInstances(*this);
  if (!view_.forShadows) Graphics::Collecting()(*view_.camera, *this);
  Sort();
}

bool DrawList::Holds(unsigned layers) const {
  return std::ranges::any_of(items_, [&](const Item& item) { return layers >> item.layer & 1; });
}

bool DrawList::ReceivesShadows() const {
  return std::ranges::any_of(items_, [&](const Item& item) {
    // Things that draw themselves have no material.
    Shader* shader = lits_[item.lit].receives && item.material ? item.material->Shader() : nullptr;
    return shader && shader->Features() & kSunShadows;
  });
}

DrawList::Lit DrawList::LitBy(Shading shading) const {
  if (view_.forShadows) return {.twoSided = shading.castShadows == ShadowCastingMode::TwoSided};
  return {.receives = shading.receiveShadows && light_->WantsShadows(), .sunless = !light_->SunReaches(layer_)};
}

void DrawList::LightUp(const Lit& lit) {
  // Compares with the newest entry only: a run of things in the same light shares one, but equal
  // entries may occur further apart.
  if (lits_.back() != lit) lits_.push_back(lit);
  lit_ = uint32_t(lits_.size() - 1);
}

void DrawList::BeginSeen(const Renderer& renderer, float distance) {
  // Begin resets properties and light, so both are filled in after it.
  Begin(renderer.SortingLayer(), renderer.SortingOrder(), renderer.gameObject()->Layer(), distance);
  properties_ = renderer.GetPropertyBlock();
  renderer.seenIn_ = frame_;
  if (plain_) return;
  Lit lit = LitBy(renderer.shading_);
  if (needsBoxes_) {
    lit.lamps = light_->LampsAt(box_, layer_);
    lampsKnown_ = true;
  }
  if (!view_.forShadows && light_->HasOwnLight(renderer)) lit.own = &renderer;
  LightUp(lit);
}

void DrawList::Begin(int sortingLayer, int sortingOrder, int layer, float distance) {
  // Shifted to start at 0, so that negative layers sort first: -1 becomes 127 and 0 becomes 128.
  const auto byLayer = uint64_t(std::clamp(sortingLayer, -128, 127) + 128);
  const auto byOrder = uint64_t(std::clamp(sortingOrder, -32768, 32767) + 32768);
  order_ = byLayer << 56 | byOrder << 40;
  properties_ = nullptr;
  layer_ = uint8_t(layer);
  lit_ = 0;
  lampsKnown_ = false;
  // The bits of a positive float sort like the float.
  distance_ = std::bit_cast<uint32_t>(distance > 0 ? distance : 0.0f) >> 5;
}

void DrawList::Begin(const PropertyBlock* properties, int layer, float distance, Shading shading) {
  Begin(0, 0, layer, distance);
  properties_ = properties;
  if (!plain_) LightUp(LitBy(shading));
}

void DrawList::Bones(std::span<const Mat4> bones) {
  if (bones.size() > kMostBones) throw std::invalid_argument("a mesh follows at most 64 bones");
  // A copy, since LightUp may move lits_ as it grows. Only the address of the matrices is kept.
  Lit lit = lits_[lit_];
  lit.bones = bones.data();
  lit.boneCount = uint8_t(bones.size());
  LightUp(lit);
}

DrawList::Item& DrawList::Add(Material& material, Texture* texture, uint32_t meshNumber) {
  uint64_t queue = uint64_t(std::clamp(material.RenderQueue(), 0, 8191));
  // Opaque: 14 bits of material over 13 of mesh, so like things become neighbours. Otherwise the
  // distance is turned round, and the farthest gets the smallest key.
  uint64_t rest =
      queue <= kLastOpaqueQueue ? uint64_t(material.Number() & 0x3fff) << 13 | (meshNumber & 0x1fff) : kFarthest - distance_;
  Key& key = keys_.emplace_back();
  key.order = order_ | queue << kQueueShift | rest;
  key.item = uint32_t(items_.size());
  Item& item = items_.emplace_back();
  item.material = &material;
  item.texture = texture;
  item.properties = properties_;
  item.queue = uint16_t(queue);
  item.layer = layer_;
  item.lit = lit_;
  return item;
}

const Mat4& DrawList::WorldOf(const Item& item, uint32_t instance) const {
  // first is the place plus 1, so 0 can mean all matrices in a row. With 2 and 0 stored from place
  // 5 on, first is 6 and instance 1 reads chosen_[6], which is 0.
  return item.worlds[item.first ? uint32_t(chosen_[item.first - 1 + instance]) : instance];
}

// For what came without a box.
void DrawList::FindLamps(Item& item) {
  Bounds box;
  for (uint32_t i = 0; i < item.instances; ++i) {
    Bounds one = item.mesh->Bounds().Transformed(WorldOf(item, i));
    // The first box replaces the default one, which would otherwise count as part of the whole.
    if (i) box.Encapsulate(one);
    else box = one;
  }
  Lit lit = lits_[lit_];
  lit.lamps = light_->LampsAt(box, layer_);
  LightUp(lit);
  // Add had already given the item the earlier light.
  item.lit = lit_;
}

void DrawList::AddInstances(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, Texture* texture) {
  if (worlds.empty() || submesh < 0 || submesh >= mesh.SubmeshCount() || !mesh.IndexCount(submesh)) return;
  Item& item = Add(material, texture, mesh.Number());
  item.mesh = &mesh;
  item.submesh = uint8_t(submesh);
  item.worlds = worlds.data();
  item.instances = uint32_t(worlds.size());
  if (needsBoxes_ && !lampsKnown_) FindLamps(item);
}

void DrawList::AddChosen(Mesh& mesh, int submesh, Material& material, std::span<const Mat4> worlds, std::span<const int> chosen) {
  if (submesh < 0 || submesh >= mesh.SubmeshCount() || !mesh.IndexCount(submesh)) return;
  size_t first = chosen_.size();
  for (int index : chosen)
    if (size_t(index) < worlds.size()) chosen_.push_back(index);
  if (chosen_.size() == first) return;
  Item& item = Add(material, nullptr, mesh.Number());
  item.mesh = &mesh;
  item.submesh = uint8_t(submesh);
  item.worlds = worlds.data();
  item.instances = uint32_t(chosen_.size() - first);
  item.first = uint32_t(first + 1);
  if (needsBoxes_ && !lampsKnown_) FindLamps(item);
}

SpriteVertex* DrawList::AddSprites(Texture* texture, Material& material, size_t count, bool byMaterial) {
  if (!count) return nullptr;
  Item& item = Add(material, texture, 0);
  item.first = uint32_t(corners_);
  item.instances = uint32_t(count);
  if (byMaterial && item.queue > kLastOpaqueQueue) {
    const uint64_t rest = kByMaterial | (material.Number() & 0x3ff) << 16 | (kFarthest - distance_) >> 10;
    // Replaces the key that Add has just made: 10 bits of material, then the distance cut to 16
    // bits, so like sprites stay together and only among themselves go from far to near.
    keys_.back().order = order_ | uint64_t(item.queue) << kQueueShift | rest;
  }
  corners_ += 4 * count;
  // Growing may move the corners, so a pointer returned earlier holds only until the next call.
  if (corners_ > sprites_.size()) sprites_.resize(corners_ * 2);
  buffers_.spritesStale = true;
  return &sprites_[item.first];
}

void DrawList::AddOwn(OwnDrawing& drawing, int queue) {
  keys_.push_back({order_ | uint64_t(queue) << kQueueShift | (kFarthest - distance_), uint32_t(items_.size())});
  Item& item = items_.emplace_back();
  item.own = &drawing;
  item.queue = uint16_t(queue);
  item.layer = layer_;
}

// By one byte after the other, the lowest first; equal keys stay in the order they came.
void DrawList::Sort() {
  // Bits that differ between all and any differ between keys. A byte without such bits needs no
  // round: with one layer and order, at most five of the eight remain.
  uint64_t all = ~0ull, any = 0;
  bool sorted = true;
  uint64_t last = 0;
  for (const Key& key : keys_) {
    all &= key.order;
    any |= key.order;
    sorted &= key.order >= last;
    last = key.order;
  }
  if (sorted) return;
  spare_.reserve(keys_.capacity());  // grows as seldom, when a camera turns and sees more
  spare_.resize(keys_.size());
  for (int shift = 0; shift < 64; shift += 8) {
    if (!(((any ^ all) >> shift) & 255)) continue;
    uint32_t places[256] = {};
    for (const Key& key : keys_) ++places[key.order >> shift & 255];
    // Turns counts into starting places: 2, 0, 3 become 0, 2, 2.
    std::exclusive_scan(std::begin(places), std::end(places), places, 0u);
    for (const Key& key : keys_) spare_[places[key.order >> shift & 255]++] = key;
    keys_.swap(spare_);
  }
}

}  // namespace host
