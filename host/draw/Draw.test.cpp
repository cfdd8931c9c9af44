#include <gtest/gtest.h>

#include "host/draw/Camera.h"
#include "host/draw/Graphics.h"
#include "host/draw/Light.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/SpriteRenderer.h"
#include "host/objects/GameObject.h"
#include "host/objects/Loop.h"
#include "host/objects/Scene.h"
#include "host/window/Window.h"

using namespace host;

TEST(Draw, ShowsMeshesAndSpritesOnTheScreen) {
  Window::Open({.width = 320, .height = 180, .offScreen = true});
  auto* camera = GameObject::Create("camera")->AddComponent<Camera>();
  camera->transform()->Position({0, 1, -5});
  GameObject::Create("sun")->AddComponent<Light>()->transform()->LocalEulerAngles({40, 30, 0});
  auto* mesh = new Mesh;
  mesh->Vertices(std::array{Vec3(-1, -1, 0), Vec3(-1, 1, 0), Vec3(1, 1, 0), Vec3(1, -1, 0)});
  mesh->Triangles(std::array{0, 1, 2, 0, 2, 3});
  mesh->RecalculateNormals();
  auto* object = GameObject::Create("quad");
  object->AddComponent<MeshFilter>()->SharedMesh(mesh);
  auto* material = new Material("lit");
  object->AddComponent<MeshRenderer>()->SharedMaterial(material);
  auto* texture = new Texture(Picture(4, 4, {255, 0, 0, 255}));
  auto* sprite = new Sprite(texture, {0, 0, 4, 4}, {0.5, 0.5}, 4);
  auto* shown = GameObject::Create("sprite")->AddComponent<SpriteRenderer>();
  shown->Sprite(sprite);
  shown->transform()->Position({2, 1, 0});
  Window::Frame();
  Picture screen = Graphics::Capture(), twice = Graphics::Capture(2);
  EXPECT_EQ(screen.At(222, 90), Color32(255, 0, 0, 255));
  EXPECT_EQ(twice.At(444, 180), Color32(255, 0, 0, 255));
  EXPECT_EQ(screen.At(10, 10), Color32(48, 76, 120, 255));
  EXPECT_GT(screen.At(160, 60).r, 200);
  Scene::UnloadAll();
  for (Object* thing : std::initializer_list<Object*>{mesh, material, texture, sprite}) Destroy(thing);
  Window::Close();
  RunDestroys();
  EXPECT_EQ(Object::Count(), 0);
}
