#pragma once
// The settings of a ParticleSystem.
#include <vector>

#include "host/objects/Fields.h"

namespace host {

// Drawn evenly for each particle. In a file one number, or [min, max].
struct MinMax {
  float min = 0, max = 0;
  MinMax(float value = 0) : min(value), max(value) {}
  MinMax(float min, float max) : min(min), max(max) {}
  float At(float part) const { return min + (max - min) * part; }
};

struct ColorKey {
  float time = 0;
  Color color;
  void Fields(FieldList& f) {
    f("time", time);
    f("color", color);
  }
};

struct ParticleMain {
  float duration = 5, startDelay = 0;  // seconds
  bool loop = true, playOnAwake = true;
  MinMax startLifetime = 5, startSpeed = 5, startSize = 1;
  Color startColor;
  Vec3 force{0};            // speeds them up, in the space they move in
  bool worldSpace = false;  // otherwise they move with the object
  float simulationSpeed = 1;
  int maxParticles = 1000;
  void Fields(FieldList& f);
};

struct ParticleEmission {
  struct Burst {
    float time = 0;  // into each round
    int count = 0;
    void Fields(FieldList& f) {
      f("time", time);
      f("count", count);
    }
  };
  bool enabled = true;
  float rateOverTime = 10;  // a second
  std::vector<Burst> bursts;
  void Fields(FieldList& f);
};

// Where particles start and which way they go: along the object's y axis from a point or a box, fanning out around it from
// a cone's foot, and outwards from a sphere, its upper half, or a circle that lies flat.
struct ParticleShape {
  enum class Kind { Point, Sphere, Hemisphere, Cone, Circle, Box };
  Kind kind = Kind::Point;
  float radius = 1;
  float thickness = 1;  // 0: from the rim alone
  float angle = 25;     // of a cone
  Vec3 size{1};         // of a box

  // From three even draws between 0 and 1.
  Ray Pick(const Vec3& draws) const;
  void Fields(FieldList& f);
};

}  // namespace host
