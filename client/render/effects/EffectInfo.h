#pragma once
#include <vector>

#include "host/objects/Component.h"

namespace host {
class LineRenderer;
class ParticleSystem;
class Renderer;
class TrailRenderer;
}  // namespace host

// On the root of an effect's template: what it is made of, so that it can be scaled, played and thinned out.
class EffectInfo : public host::Component {
  DESCRIBE(EffectInfo, host::Component)

 public:
  struct Particle {
    Ref<host::ParticleSystem> ParticleSystem;
    void Fields(host::FieldList& f);
  };
  // Widths are those at scale 1.
  struct Trail {
    Ref<host::TrailRenderer> Renderer;
    float StartWidth = 0, EndWidth = 0;
    void Fields(host::FieldList& f);
  };
  struct Line {
    Ref<host::LineRenderer> Renderer;
    float StartWidth = 0, EndWidth = 0;
    void Fields(host::FieldList& f);
  };
  struct ChildConfig {
    Ref<host::GameObject> GameObect;
    Ref<host::Renderer> Renderer;
    int Lod = 0;  // 0 is seen from farthest away
    float StopDelay = 0;
    void Fields(host::FieldList& f);
  };

  void SetScale(float s);
  float GetScale() const { return scale_; }
  void Play();
  // Clears the trails.
  void Stop();
  void SetLod(int n);
  void ApplyLod();
  void Fields(host::FieldList& f) override;

  float Duration = 0;
  bool Loop = false;
  Ref<host::Transform> ScaleTransform;  // without one it isn't scaled
  std::vector<Particle> Particles;
  std::vector<Trail> Trails;
  std::vector<Line> Lines;
  std::vector<ChildConfig> ChildrenConfig;
  int LodLevelCount = 0;
  host::Vec3 Scale{1};

 private:
  int mLod = 0;
  float scale_ = 1;
};
