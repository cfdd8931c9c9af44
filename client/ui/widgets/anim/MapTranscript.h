#pragma once
#include "host/draw/Material.h"
#include "host/objects/DataAsset.h"
#include "host/objects/GameObject.h"
#include "ui/widgets/meshes/PolygonUI.h"

// The routes of a map on a screen, each a band of triangles.
class MapTranscriptData : public host::DataAsset {
  DESCRIBE(MapTranscriptData, host::DataAsset)

 public:
  struct LineField {
    // What the band was made of.
    int id = 0, wayPointsCount = 0;
    std::vector<host::Vec3> positions;
    host::AnimationCurve curve;

    VkGUI::PolygonUI::Points vertList, uvList;
    VkGUI::PolygonUI::Indices triangleList;
    bool reverse = false;  // it is drawn from its end
    void Fields(host::FieldList& f);
  };
  std::vector<LineField> m_properties;
  void Fields(host::FieldList& f) override { f("properties", m_properties); }
};

// The curve of a route as the artist keeps it.
class MapTranscriptCurve : public host::Component {
  DESCRIBE(MapTranscriptCurve, host::Component)

 public:
  host::AnimationCurve curve;
  int wayPointsCount = 0;
  bool wayReverse = false;
  void Fields(host::FieldList& f) override {
    f("curve", curve);
    f("wayPointsCount", wayPointsCount);
    f("wayReverse", wayReverse);
  }
};

// Shows the routes of "MapTranscript.asset" from its start on. The child "TemplateViewport" is the first line and the
// template of the others. An index that names no line is passed over.
class MapTranscript : public host::Component {
  DESCRIBE(MapTranscript, host::Component)

 public:
  static Ref<MapTranscriptData> MapTranscripteData;          // of all, until one clears it
  float LineWidth = 10, PlayTime = 10;                       // for the owner
  Ref<host::Material> Zarn_UI_Map_Line1, Zarn_UI_Map_Line2;  // of an active line, and of another
  Action<> OnComplete;

  host::GameObject* TemplateViewport();
  host::GameObject* TemplateEffectObject();  // the child "TemplateEffect"
  void Generate();
  VkGUI::PolygonUI* CreatePolygonUI(const std::string& name);  // none without a template
  bool IsLoadComplete() const { return _isLoadFinish; }
  void ClearData();

  void SetColor(int index, const host::Color& color);
  void SetVisible(int index, bool visible);
  void SetAllVisible(bool visible);
  void SwitchLine(int index, bool active);
  void PlayLineAnimation(int index, float time);  // it draws itself
  // The line is erased while one in the other looks is drawn in its place, with the effect at its tip.
  void PlayCoverAnimation(int index, bool active, float time, Func<void> onFinishBack);
  void Fields(host::FieldList& f) override;

 protected:
  void Start() override;
  void OnDestroy() override { ClearData(); }

 private:
  VkGUI::PolygonUI* Line(int index) const;
  static const MapTranscriptData::LineField* DataOf(int index);
  host::GameObject* Child(Ref<host::GameObject>& known, std::string_view name);

  Ref<host::GameObject> _templateViewport, _templateEffectObject;
  std::vector<Ref<VkGUI::PolygonUI>> _polygons;
  Ref<MapTranscriptData> held_;
  bool _isLoadFinish = false;
};
