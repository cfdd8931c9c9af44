#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace host {

class Renderer;

// What levels of detail are chosen by.
struct LodParameters {
  Vec3 cameraPosition{0};
  bool isOrthographic = false;
  float orthoSize = 0, fieldOfView = 60;
};

// Shows the renderers of one level, chosen for each camera by how much of the picture's height the group fills, times
// RenderQuality::lodBias. Below the last level's share nothing is shown.
class LodGroup : public Component {
  DESCRIBE(LodGroup, Component)

 public:
  struct Level {
    float screenRelativeTransitionHeight = 0;  // the level shows down to this share
    std::vector<Ref<Renderer>> renderers;
    void Fields(FieldList& f);
  };

  const std::vector<Level>& Levels() const { return levels_; }  // the finest first
  void Levels(std::vector<Level> levels);
  float Size() const { return size_; }  // in the object's own space
  void Size(float size) { size_ = size; }
  const Vec3& LocalReferencePoint() const { return point_; }
  void LocalReferencePoint(const Vec3& point) { point_ = point; }

  // -1 where it is too small to be shown.
  int LevelFor(const LodParameters& view) const;
  static void ChooseAll(const LodParameters& view);  // for cameras

  void Fields(FieldList& f) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Show(int level);
  void ShowAll();

  std::vector<Level> levels_;
  float size_ = 1;
  Vec3 point_{0};
  int shown_ = kAll, listed_ = -1;
  static constexpr int kAll = -2;
};

}  // namespace host
