/*
 * Puts particles, masks, lines and trails before the stage's camera, moves time on by frames and
 * checks pixels at chosen places. The fixture makes the one-particle system that the first two
 * tests share. The expected numbers fit frames of a quarter second, so the ages and lengths below
 * follow from counting Frame calls.
 */
#include "host/draw/Texture.h"
#include "host/particles/LineRenderer.h"
#include "host/particles/ParticleSystem.h"
#include "host/particles/ParticleSystemRenderer.h"
#include "host/particles/SpriteMask.h"
#include "host/particles/TrailRenderer.h"
#include "host/testing/Stage.h"

namespace host {
namespace {

class Effects : public Stage {
 protected:
  // One that stands still, is 2 wide and lives for a second.
  ParticleSystem* AddParticle() {
    auto* system = GameObject::Create("")->AddComponent<ParticleSystem>();
    system->gameObject()->AddComponent<ParticleSystemRenderer>();
    system->Main() = {.startLifetime = 1, .startSpeed = 0, .startSize = 2};
    // No steady rate, just one particle at the start of a round; the next round is the default
    // five seconds away.
    system->Emission() = {true, 0, {{0, 1}}};
    return system;
  }
};

TEST_F(Effects, AParticleChangesOverItsLifeAndMovesWithItsObjectOrStays) {
  ParticleSystem *follows = AddParticle(), *stays = AddParticle();
  follows->Main().startColor = {1, 1, 0, 1};
  follows->ColorOverLife({{0, {1, 0, 1, 1}}, {1, {0, 1, 1, 1}}});
  follows->SizeOverLife({{{0, 1, 2, 2}, {1, 3, 2, 2}}});
  stays->Main().worldSpace = true;
  Frame();
  for (ParticleSystem* system : {follows, stays}) system->transform()->Position({5, 0, 0});
  Frame();
  EXPECT_EQ(At(0, 0), Color32());
  // Half its life is over after two frames: the colour is halfway between the keys, times yellow,
  // and the size is 2 * 2, so it reaches up to 2.
  EXPECT_EQ(At(5, 1.8f), (Color32{128, 128, 0, 255}));
  EXPECT_FALSE(Shows(5, 2.2f));

  camera->transform()->Position({-10, 0, 0});
  camera->transform()->LookAt(Vec3(0));
  follows->GetComponent<ParticleSystemRenderer>()->RenderMode(ParticleSystemRenderer::Mode::None);
  Frame();
  // From the side the quad is still 2 across, as it turns to each camera. It is 0.75 seconds old,
  // so still alive.
  EXPECT_TRUE(Shows(0.8f, 0.8f));
  EXPECT_FALSE(Shows(1.2f, 0));
}

TEST_F(Effects, AMaskIsAWindowForParticlesOfItsOrders) {
  auto* renderer = AddParticle()->GetComponent<ParticleSystemRenderer>();
  renderer->VisibleInsideMask(true);
  auto* mask = GameObject::Create("")->AddComponent<SpriteMask>();
  mask->sprite = Make<Sprite>(Make<Texture>(Picture(1, 1)), Rect{0, 0, 1, 1}, Vec2(0.5f), 100.0f);
  // One pixel at 100 a unit, scaled by 200 and 100, makes a window 2 wide and 1 high around x = 1.
  // With the particle it shares x from 0 to 1 and y from -0.5 to 0.5.
  mask->transform()->LocalPose({1, 0, 0}, Quat(1, 0, 0, 0), {200, 100, 0});
  Frame();
  EXPECT_TRUE(Shows(0.5f, 0.3f));
  EXPECT_FALSE(Shows(-0.5f, 0) || Shows(0.5f, 0.7f) || Shows(1.5f, 0));

  // Where two overlap, nothing is drawn twice.
  auto* wider = GameObject::Create("")->AddComponent<SpriteMask>();
  wider->sprite = mask->sprite;
  wider->transform()->LocalScale({150, 300, 0});
  renderer->SharedMaterial(Make<Material>("effect"));
  renderer->SharedMaterial()->SetColor("_BaseColor", {1, 1, 1, 0.5f});
  Frame();
  // The first point lies in both windows, the others in one. Half-transparent white gives 128
  // once; drawn twice it would give about 191.
  for (Vec2 at : {Vec2(0.5f, 0.3f), Vec2(0.9f, 0), Vec2(-0.5f, 0), Vec2(0.5f, 0.7f), Vec2(0.5f, -0.7f)})
    EXPECT_NEAR(At(at.x, at.y).r, 128, 2) << at.x << " " << at.y;
  wider->Enabled(false);

  mask->isCustomRangeActive = true;
  mask->backSortingOrder = 0;
  mask->frontSortingOrder = 5;
  Frame();
  EXPECT_FALSE(Shows(0.5f, 0.3f));
}

TEST_F(Effects, ALineTapersBendsAndTiles) {
  auto* line = GameObject::Create("")->AddComponent<LineRenderer>();
  // The doubled first point makes a piece without length, which must not upset the strip.
  line->SetPositions(std::array{Vec3(-6, 0, 0), Vec3(-6, 0, 0), Vec3(6, 0, 0)});
  line->StartWidth(4);
  line->EndWidth(0);
  line->StartColor({1, 0, 0, 1});
  line->EndColor({0, 0, 1, 1});
  Frame();
  // Halfway along, the width is 2, so the edge is at y = 1, and red and blue are mixed evenly.
  EXPECT_NEAR(At(0, 0.8f).r, 127, 3);
  EXPECT_NEAR(At(0, 0.8f).b, 127, 3);
  EXPECT_FALSE(Shows(0, 1.2f));

  Picture dash(2, 1, {0, 0, 0, 255});
  dash.At(0, 0) = Color32();
  auto* texture = Make<Texture>(dash);
  texture->FilterMode(Filter::Point);
  texture->WrapMode(Wrap::Repeat);
  line->SharedMaterial(Make<Material>("effect"));
  line->SharedMaterial()->SetTexture("_BaseMap", texture);
  line->TextureMode(LineRenderer::Mapping::Tile);
  line->StartWidth(1);
  line->EndWidth(1);
  line->UseWorldSpace(false);
  line->transform()->Position({0, -2, 0});
  line->SetPositions(std::array{Vec3(-6, 0, 0), Vec3(6, 0, 0), Vec3(6, 5, 0)});
  Frame();
  // The last point lies past the ends of both pieces, at the outer side of the corner, so it shows
  // only if the bend is filled.
  EXPECT_TRUE(Shows(0.2f, -2) && Shows(1.2f, -2) && Shows(6.25f, -2.35f));
  EXPECT_FALSE(Shows(0.7f, -2));
  line->SetPositions(std::array{Vec3(-6, 0, 0), Vec3(6, 0, 0), Vec3(-6, 0, 0)});
  Frame();
  EXPECT_TRUE(Shows(5.7f, -2.35f)) << "as wide as ever where it turns back";
}

TEST_F(Effects, ATrailFollowsItsObjectAndFades) {
  auto* trail = GameObject::Create("")->AddComponent<TrailRenderer>();
  trail->Time(0.625f);
  for (float x : {-6, -4, -2, 0, 2}) {
    trail->transform()->Position({x, 0, 0});
    Frame();
  }
  // At 2 units a frame, 0.625 seconds is 2.5 frames or 5 units, so the trail from x = 2 ends at
  // -3.
  EXPECT_TRUE(Shows(1.8f, 0) && Shows(-2.8f, 0));
  EXPECT_FALSE(Shows(-3.2f, 0));
  trail->Clear();
  trail->transform()->Position({6, 0, 0});
  Frame();
  EXPECT_FALSE(Shows(1.8f, 0) || Shows(4, 0));
  trail->transform()->Position({4, 0, 0});
  Frame();
  EXPECT_TRUE(Shows(5, 0));
  Frame(3);
  EXPECT_FALSE(Shows(5, 0));

  trail->transform()->Position({3.92f, 0, 0});  // too little for a point of its own
  Frame(4);
  // If the old point at 4 were still there, the middle would be 0.04 away.
  EXPECT_LT(glm::distance(trail->Bounds().center, trail->transform()->Position()), 0.001f);
}

}  // namespace
}  // namespace host
