/*
 * Drives the showcase of the town through its buttons and judges it by objects found by path, by
 * the states of an animator and by the brightness of pictures. The picture taken at noon is kept
 * to the end, as the measure for the one at dusk.
 */
#include "host/animation/Animator.h"
#include "host/objects/GameObject.h"
#include "host/particles/ParticleSystem.h"
#include "sample/tour/frame/Tour.h"

using host::GameObject;
using host::Vec3;

namespace {

// Gives the sum of three channels, 0 to 765 for bytes. The point is projected with the camera of
// now, so the picture must have been taken from the same view.
int Brightness(const host::Picture& picture, const Vec3& world) {
  host::Vec2 point = sample::Tour::PointOf(world);
  host::Color32 color = picture.At(int(point.x), int(point.y));
  return color.r + color.g + color.b;
}

}  // namespace

STOP(town, "the town at noon and at dusk, its smoke, a guard who walks and stands, a tap on a house") {
  tour.ToServerList();
  tour.OpenShowcase("Town");
  tour.Wait(2);
  host::Picture noon = tour.Picture("noon");
  tour.Check(GameObject::Find("/House/Common_effect/Smoke")->GetComponent<host::ParticleSystem>()->ParticleCount() > 5,
             "the chimneys smoke");

  host::Transform* house = GameObject::Find("/Cottage")->transform();
  tour.Tap(tour.PointOf(house->TransformPoint({0, 2.1f, 0})));
  tour.Wait(0.5f);
  GameObject* ring = GameObject::Find("/Chosen");
  tour.Check(tour.Shows("Cottage, ") && ring && glm::distance(ring->transform()->Position(), house->Position()) < 0.01f,
             "the tap picks the house under the finger");
  tour.Picture("picked");
  tour.Tap(tour.PointOf(Vec3(-12, 0, -15)));
  tour.Check(!GameObject::Find("/Chosen"), "a tap on the grass picks nothing");

  auto* guard = GameObject::Find("/Guard")->GetComponent<host::Animator>();
  tour.TapText("Guard");
  tour.Wait(1.7f);
  tour.Check(guard->CurrentState().IsName("Walk"), "the guard walks");
  tour.Picture("guard-walks");
  // During a blend the coming state is the next one, and it becomes the current one when the blend
  // is over, hence two waits.
  tour.Until("the guard fades to a stand", [&] { return guard->NextState().IsName("Stand"); });
  tour.Until("the guard stands", [&] { return guard->CurrentState().IsName("Stand"); });
  tour.Picture("guard-stands");

  tour.TapText("From above");
  tour.TapText("Dusk");
  tour.Wait(7.5f);
  host::Picture dusk = tour.Picture("dusk");
  const Vec3 field(-12, 0, -15), underLamp(-2.2f, 0, -14);
  // In whole numbers, dusk must be below two thirds of noon: for 300 at noon, below 200.
  tour.Check(Brightness(dusk, field) * 3 < Brightness(noon, field) * 2, "the land is dark at dusk");
  // For a field of 100 the ground under the lamp must exceed 150.
  tour.Check(Brightness(dusk, underLamp) > Brightness(dusk, field) * 3 / 2, "the lamps light the gate");
  tour.TapText("Guard");
  tour.Wait(1.1f);
  tour.Picture("gate-at-dusk");
  tour.LeaveShowcase();
}
