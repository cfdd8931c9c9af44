#pragma once
#include <span>
#include <vector>

#include "host/base/Math.h"

namespace host {
class GameObject;
class Material;
class MeshRenderer;
}  // namespace host

namespace Utils {

// Simple flat shapes. On the ground y is 0, angles are in degrees, and a sector lies on both sides of the z axis.
class MeshUtil {
 public:
  using Vec2 = host::Vec2;
  using Vec3 = host::Vec3;
  using MeshRenderer = host::MeshRenderer;

  // A sector, a band between two radii, a shape around the middle of its points, a rectangle: shown by the object, in a
  // material or in a colour. The mesh goes with the object.
  static MeshRenderer* CreateMesh(host::GameObject* obj, float radius, float angle, host::Material* material = nullptr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, float minRadius, float maxRadius, float angle,
                                  host::Material* material = nullptr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, std::span<const Vec3> points, host::Material* material = nullptr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, const host::Rect& rect, host::Material* material = nullptr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, float radius, float angle, const host::Color& clr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, float minRadius, float maxRadius, float angle, const host::Color& clr);
  static MeshRenderer* CreateMesh(host::GameObject* obj, std::span<const Vec3> points, const host::Color& clr);

  // All of these append. An arc has a point every `avg` degrees.
  static void GetVertices(float radius, float angle, std::vector<Vec3>& vertices, int avg = 10);
  static void CalcSphere(float radius, float angle, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                         std::vector<Vec3>& normals, std::vector<Vec2>& uvs, int avg = 10);
  static void CalcCircular(float minRadius, float maxRadius, float angle, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                           std::vector<Vec3>& normals, std::vector<Vec2>& uvs, int avg = 10);
  static void CalcCube(std::span<const Vec3> points, std::vector<Vec3>& vertices, std::vector<int>& triangles,
                       std::vector<Vec3>& normals, std::vector<Vec2>& uvs);

  // A band along a line: two vertices a point, left and right of it. False for less than two points.
  static bool CalcPointToLineVertices(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices);
  static bool CalcVerticesScaleRectangle(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                         std::vector<int>& triangles);  // closed
  static bool CalcVerticesScaleCurve(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                     std::vector<int>& triangles, std::vector<Vec2>& uvs);
  static bool CalcVerticesScaleCurveByUI(std::span<const Vec2> line, float width, std::vector<Vec2>& vertices,
                                         std::vector<int>& triangles, std::vector<Vec2>& uvs);

  // Where the line from a to b crosses that from c to d.
  static bool TryGetIntersectPoint(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, Vec3& intersectPos);
};

}  // namespace Utils
