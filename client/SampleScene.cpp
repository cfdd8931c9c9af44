#include "client/SampleScene.h"

#include <array>
#include <vector>

#include "host/base/Clock.h"
#include "host/draw/Camera.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/objects/GameObject.h"

using namespace host;

namespace {

// Flat faces around an axis that stands upright: (radius, height) from the bottom to the top.
Mesh* MakeTurned(int sides, std::vector<Vec2> outline) {
  std::vector<Vec3> points;
  std::vector<int> triangles;
  auto at = [&](int side, Vec2 edge) {
    float angle = glm::radians(360.0f * (float(side) + 0.5f) / float(sides));
    return Vec3(std::sin(angle) * edge.x, edge.y, std::cos(angle) * edge.x);
  };
  for (size_t ring = 0; ring + 1 < outline.size(); ++ring) {
    for (int side = 0; side < sides; ++side) {
      int first = int(points.size());
      for (auto [around, up] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) points.push_back(at(side + around, outline[ring + size_t(up)]));
      for (int corner : {0, 2, 1, 0, 3, 2}) triangles.push_back(first + corner);
    }
  }
  auto* mesh = new Mesh;
  mesh->Vertices(points);
  mesh->Triangles(triangles);
  mesh->RecalculateNormals();
  return mesh;
}

Material* MakePaint(const Color& color) {
  auto* material = new Material("lit");
  material->SetColor("_Color", color);
  return material;
}

GameObject* AddPart(GameObject* to, const char* name, Mesh* mesh, Material* material) {
  GameObject* part = GameObject::Create(name, to->transform());
  part->AddComponent<MeshFilter>()->SharedMesh(mesh);
  part->AddComponent<MeshRenderer>()->SharedMaterial(material);
  return part;
}

// Owns what the scene is made of.
class Village : public Component {
  DESCRIBE(Village, Component)

 public:
  void Awake() override {
    Mesh* walls = Keep(MakeTurned(4, {{0.7f, 0}, {0.7f, 0.7f}}));
    Mesh* roof = Keep(MakeTurned(4, {{0.95f, 0.65f}, {0, 1.3f}}));
    Mesh* tower = Keep(MakeTurned(8, {{1.1f, 0}, {0.9f, 2.4f}, {1.2f, 2.6f}, {1.2f, 3}, {0, 4.4f}}));
    Mesh* ground = Keep(MakeTurned(48, {{14, -0.4f}, {13, 0}, {0, 0}}));
    AddPart(gameObject(), "ground", ground, Keep(MakePaint({0.45f, 0.62f, 0.33f, 1})));
    AddPart(gameObject(), "castle", tower, Keep(MakePaint({0.78f, 0.75f, 0.7f, 1})));

    GameObject* house = GameObject::CreateTemplate("house");
    AddPart(house, "walls", walls, Keep(MakePaint({0.93f, 0.87f, 0.75f, 1})));
    AddPart(house, "roof", roof, Keep(MakePaint({0.75f, 0.32f, 0.24f, 1})));
    for (int ring = 0; ring < 4; ++ring) {
      for (int i = 0, count = 8 + ring * 6; i < count; ++i) {
        float angle = 360.0f * float(i) / float(count) + float(ring) * 11;
        Transform* clone = GameObject::Instantiate(house, transform())->transform();
        clone->LocalRotation(FromEuler({0, angle, 0}));
        clone->LocalPosition(clone->LocalRotation() * Vec3(0, 0, 3.5f + float(ring) * 2.7f));
      }
    }
    DestroyNow(house);
  }

 protected:
  unsigned Passes() const override { return kUpdate; }
  void Update() override { transform()->LocalEulerAngles({0, Clock::Time() * 10, 0}); }
  void OnDestroy() override {
    for (const auto& thing : things_) Destroy(thing);
  }

 private:
  template <class T>
  T* Keep(T* thing) {
    things_.emplace_back(thing);
    return thing;
  }
  std::vector<Ref<Object>> things_;
};

}  // namespace

void MakeSampleScene() {
  GameObject* eye = GameObject::Create("camera");
  eye->Tag("MainCamera");
  eye->AddComponent<Camera>()->BackgroundColor({0.55f, 0.75f, 0.92f, 1});
  eye->transform()->Position({0, 11, -17});
  eye->transform()->LookAt({0, 0.5f, 0});
  GameObject::Create("sun")->AddComponent<Light>()->transform()->EulerAngles({50, -35, 0});
  GameObject::Create("village")->AddComponent<Village>();
}
