#pragma once
#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {
class Mesh;
}

namespace GeoLib {

// A flat ring around the origin. It owns its mesh, and builds it anew when a parameter has changed.
class MeshCircle {
 public:
  MeshCircle() = default;
  MeshCircle(const MeshCircle&) = delete;
  ~MeshCircle() { Dispose(); }

  int Step() const { return shape_.step; }
  void Step(int degrees) { shape_.step = glm::clamp(degrees, 1, 120); }
  float Radius() const { return shape_.radius; }
  void Radius(float radius) { shape_.radius = radius; }
  float LineWidth() const { return shape_.lineWidth; }  // inwards
  void LineWidth(float width) { shape_.lineWidth = width; }
  bool Dotted() const { return shape_.dotted; }
  void Dotted(bool dotted) { shape_.dotted = dotted; }
  bool StaticMesh = true;

  host::Mesh* GenerateMesh();
  int32_t CalcHash() const;  // many rings share one
  void Dispose();

  // Degrees from +z towards +x.
  static host::Vec3 GetPos(float radius, float angle);
  // A ring and a disc, in pieces of `step` degrees. The caller destroys them.
  static host::Mesh* CreateCircleMesh(int step, float radius, float width, bool dotted);
  static host::Mesh* CreateCircleMeshWithNormal(int step, float radius);

 private:
  struct Shape {
    int step = 4;
    float radius = 1, lineWidth = 0.2f;
    bool dotted = false;
    bool operator==(const Shape&) const = default;
  };
  Shape shape_, built_;
  Ref<host::Mesh> _mesh;
};

}  // namespace GeoLib
