/*
 * Taps through the Effects showcase and checks what pictures can't tell: that the camera returns
 * to its place, that effects are reused from the pool, and that the window with the hero stops the
 * scene camera and starts it again. The order matters, because the second attack is compared with
 * an object kept from the first.
 */
#include "host/device/Gyroscope.h"
#include "host/draw/Camera.h"
#include "host/draw/Shader.h"
#include "host/objects/GameObject.h"
#include "render/effects/EffectMgr.h"
#include "sample/tour/frame/Tour.h"

using host::Camera;
using host::GameObject;
using host::Vec2;
using host::Vec3;

STOP(effects, "an attack, coins that fly, the full-screen effects of a skill, and a window on a frozen picture") {
  auto& effects = Zarn::Effect::EffectMgr::Inst();
  // Set before the showcase opens, so that the device has a gyroscope from the start.
  host::Gyroscope::Current().present = true;
  tour.ToServerList();
  tour.OpenShowcase("Effects");
  Camera* camera = Camera::Main();
  Vec3 rest = camera->transform()->Position();

  tour.TapText("Attack");
  tour.Until("the camera shakes", [&] { return camera->transform()->Position() != rest; });
  tour.Wait(0.3f);
  tour.Picture("burst");
  // Kept to be recognised later: when the second attack makes this same object active again, it
  // was reused and not built anew.
  GameObject* burst = GameObject::Find("/ResourcePoolRoot/Enabled")->transform()->Child(0)->gameObject();
  tour.Wait(2.5f);
  tour.Picture("burning");
  tour.Check(camera->transform()->Position() == rest, "the camera comes to rest where it stood");
  tour.Wait(7);
  tour.Picture("fading");
  tour.Until("the effects are over", [&] { return effects.PlayingCount() == 0; });
  tour.TapText("Attack");
  tour.Check(burst->ActiveInHierarchy(), "the second attack comes out of the pool");
  tour.Wait(15);

  tour.TapText("Collect");
  tour.Wait(0.7f);
  tour.Picture("coins");
  tour.UntilShown("1400");
  tour.Wait(2);

  // Each button is tapped twice, on and off again, so that a picture shows its own effect alone.
  for (auto [button, picture] : {std::pair("Black-white", "black-white"),
                                 {"Radial blur", "radial-blur"},
                                 {"Shimmer", "shimmer"},
                                 {"Darken", "darken"},
                                 {"Glass", "glass"}}) {
    tour.TapText(button);
    tour.Picture(picture);
    tour.TapText(button);
  }
  tour.TapText("Iris");
  tour.Wait(0.3f);
  tour.Picture("iris");
  tour.Wait(1);

  tour.paintsEveryFrame = true;  // the frozen picture is taken once
  tour.TapText("Hero");
  tour.paintsEveryFrame = false;
  tour.Check(!camera->Enabled(), "the scene rests behind the window");
  tour.Picture("window");
  host::Transform* hero = GameObject::Find("/Hero(Clone)/Figure")->transform();
  tour.Drag(tour.Middle(), tour.Middle() + Vec2(100, 0));
  tour.Wait(1);
  Vec3 dragged = hero->Forward();
  // Forward z is -1 when he looks straight along -z; a turn of about 2.6 degrees already lifts it
  // over -0.999.
  tour.Check(dragged.z > -0.999f, "a drag turns the hero");  // the faster the frames, the less
  host::Gyroscope::Current().rate = {0.4f, 0, 0};
  tour.Wait(0.7f);
  tour.Check(glm::distance(hero->Forward(), dragged) > 0.05f, "so does the device");
  tour.Picture("hero-turned");
  tour.TapText("Hero");
  tour.Check(camera->Enabled(), "closing the window brings the scene back");
  // The keyword is global, so if it stayed on, it would reach other objects than the hero.
  tour.Check(!host::Shader::GlobalKeywords().IsKeywordEnabled("_ROLE_GI_TRILIGHT"), "the hero's light doesn't fall on its guards");
  tour.LeaveShowcase();
}
