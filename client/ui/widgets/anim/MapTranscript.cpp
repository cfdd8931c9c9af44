/*
 * Loads an asset of ready-made triangle bands and shows one polygon line for each route in it.
 * Start fetches the asset, Generate pairs lines with entries by index, and the other methods
 * address a line by that index. The data is static and shared by all instances, while the lines
 * and the handle in held_ belong to one. Before Generate has run there are no lines, and the play
 * methods do nothing.
 */
#include "ui/widgets/anim/MapTranscript.h"

#include "engine/core/D.h"
#include "resources/TheResources.h"

using Velkin::Resources::TheResources;
using VkGUI::PolygonUI;
using enum VkGUI::ePloygonPlayAnimationStyle;

REGISTER(MapTranscriptData);
REGISTER(MapTranscriptCurve);
REGISTER(MapTranscript);

namespace {

const char kAsset[] = "MapTranscript.asset";

// The style goes to both calls, so the vertices are prepared for the direction in which they are
// then played.
void Draw(PolygonUI& line, const MapTranscriptData::LineField& data, float time, Func<void> done = {}) {
  auto style = data.reverse ? Show_Back : Show_Forward;
  line.SetVertices(data.vertList, data.triangleList, data.uvList, style);
  line.SetPlayAnimation(style, time, std::move(done));
}

}  // namespace

Ref<MapTranscriptData> MapTranscript::MapTranscripteData;

void MapTranscriptData::LineField::Fields(host::FieldList& f) {
  f("id", id);
  f("wayPointsCount", wayPointsCount);
  f("positions", positions);
  f("curve", curve);
  f("vertList", vertList);
  f("triangleList", triangleList);
  f("uvList", uvList);
  f("reverse", reverse);
}

void MapTranscript::Start() {
  if (!TheResources()) return;  // the game isn't running
  MapTranscripteData = TheResources()->HasAsset(kAsset) ? TheResources()->GetAssetSync<MapTranscriptData>(kAsset) : nullptr;
  // Remembers that this instance got the asset itself: ClearData releases only if held_ is set,
  // whatever the static holds by then.
  held_ = MapTranscripteData;
  if (!held_) VlkGame::D::Error("[MapTranscript] there is no {0}", kAsset);
  Generate();
  _isLoadFinish = true;
  // Runs also when the asset is missing; Generate has then returned early and there are no lines.
  // One who subscribes later can ask IsLoadComplete() instead.
  OnComplete();
}
void MapTranscript::ClearData() {
  MapTranscripteData = nullptr;
  // After a restart another holds the name.
  if (std::exchange(held_, nullptr) && TheResources()) TheResources()->ReleaseAsset(kAsset);
  _isLoadFinish = false;
  _polygons.clear();
  _templateViewport = nullptr;
}

host::GameObject* MapTranscript::Child(Ref<host::GameObject>& known, std::string_view name) {
  // Searches only while nothing is known. A miss isn't remembered, so the next call searches
  // again.
  if (host::Transform* child = known ? nullptr : transform()->Find(name)) known = child->gameObject();
  return known;
}
host::GameObject* MapTranscript::TemplateViewport() { return Child(_templateViewport, "TemplateViewport"); }
host::GameObject* MapTranscript::TemplateEffectObject() { return Child(_templateEffectObject, "TemplateEffect"); }

PolygonUI* MapTranscript::CreatePolygonUI(const std::string& name) {
  if (!TemplateViewport()) return nullptr;
  host::GameObject* node = host::GameObject::Instantiate(TemplateViewport(), transform());
  node->Name(name);
  node->SetActive(true);
  return node->GetOrAddComponent<PolygonUI>();
}

void MapTranscript::Generate() {
  if (!MapTranscripteData) return;
  _polygons.clear();
  // The names match the template and also the clones of an earlier call, which are thus used
  // again. Their order among the children decides their index.
  for (host::Transform* child : transform()->Children())
    if (auto* line = child->GetComponent<PolygonUI>(); line && child->Name().find("TemplateViewport") != std::string::npos)
      _polygons.emplace_back(line);
  // With 3 entries and just the template present, this adds TemplateViewport_1 and
  // TemplateViewport_2. Without a template it stores null, so the loop still ends and Line()
  // passes that index over.
  while (_polygons.size() < MapTranscripteData->m_properties.size())
    _polygons.emplace_back(CreatePolygonUI(Format("TemplateViewport_{0}", _polygons.size())));
  for (int i = 0; i < int(_polygons.size()); ++i) {
    const auto* data = DataOf(i);
    // A line beyond the last entry has no data and is hidden.
    SetVisible(i, data);
    if (data && Line(i)) Line(i)->SetVertices(data->vertList, data->triangleList, data->uvList);
  }
}

PolygonUI* MapTranscript::Line(int index) const {
  // A negative index turns into a huge size_t, so one comparison covers both ends.
  return size_t(index) < _polygons.size() ? _polygons[size_t(index)].get() : nullptr;
}
// The result points into the shared asset. Use it within the call and don't keep it.
const MapTranscriptData::LineField* MapTranscript::DataOf(int index) {
  bool known = MapTranscripteData && size_t(index) < MapTranscripteData->m_properties.size();
  return known ? &MapTranscripteData->m_properties[size_t(index)] : nullptr;
}

void MapTranscript::SetColor(int index, const host::Color& color) {
  if (Line(index)) Line(index)->Color(color);
}
void MapTranscript::SetVisible(int index, bool visible) {
  if (Line(index)) Line(index)->gameObject()->SetActive(visible);
}
void MapTranscript::SetAllVisible(bool visible) {
  for (int i = 0; i < int(_polygons.size()); ++i) SetVisible(i, visible);
}
void MapTranscript::SwitchLine(int index, bool active) {
  if (Line(index)) Line(index)->Material(active ? Zarn_UI_Map_Line1 : Zarn_UI_Map_Line2);
}

void MapTranscript::PlayLineAnimation(int index, float time) {
  if (Line(index) && DataOf(index)) Draw(*Line(index), *DataOf(index), time);
}

void MapTranscript::PlayCoverAnimation(int index, bool active, float time, Func<void> onFinishBack) {
  PolygonUI* line = Line(index);
  const auto* data = DataOf(index);
  if (!line || !data) return;
  line->SetVertices(data->vertList, data->triangleList, data->uvList);
  // The line takes its new material only when the erasing has ended; until then the cover shows
  // that look.
  line->SetPlayAnimation(data->reverse ? Hide_Forward : Hide_Back, time, {this, [this, index, active, onFinishBack] {
                                                                            SwitchLine(index, active);
                                                                            if (onFinishBack) onFinishBack();
                                                                          }});

  PolygonUI* cover = CreatePolygonUI(Format("TemplateViewport_Play_{0}", index));
  // Without a template there is no cover, but the erasing above still runs and reports its end.
  if (!cover) return;
  cover->Color(line->Color());
  cover->Material(active ? Zarn_UI_Map_Line1 : Zarn_UI_Map_Line2);
  if (TemplateEffectObject()) {
    cover->PlayAniamtionEffectObj = host::GameObject::Instantiate(TemplateEffectObject(), cover->transform());
    cover->PlayAniamtionEffectObj->SetActive(true);
  }
  Draw(*cover, *data, time, {cover, [cover] {
                               // The effect was made below the cover's transform, so it goes with
                               // the cover. The reference is dropped first.
                               cover->PlayAniamtionEffectObj = nullptr;
                               host::Destroy(cover->gameObject());
                             }});
}

void MapTranscript::Fields(host::FieldList& f) {
  f("LineWidth", LineWidth);
  f("PlayTime", PlayTime);
  f("Zarn_UI_Map_Line1", Zarn_UI_Map_Line1);
  f("Zarn_UI_Map_Line2", Zarn_UI_Map_Line2);
}
