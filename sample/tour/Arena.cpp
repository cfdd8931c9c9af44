/*
 * Leads a knight through his skills, a run and a change of gear, then a second figure through its
 * states, and checks entities, animations, camera, light and sound on the way. Buttons are tapped
 * by their text, and the scene's entity list is then asked what has appeared, moved or gone. The
 * waits are tuned to the length of the effects, so each check belongs to a certain moment. At the
 * end the arena is left in the middle of a skill and entered anew.
 */
#include "host/draw/Camera.h"
#include "host/testing/Ear.h"
#include "sample/tour/frame/Tour.h"
#include "scene/animation/CalvaneAnimationController.h"
#include "scene/base/Services.h"
#include "scene/battle/CalvaneSkinComponent.h"
#include "scene/scenes/VlkSceneEntityContainer.h"

using namespace Velkin::Entities;
using host::Vec3;

namespace {

const std::vector<EntityPtr>& All() {
  return Velkin::Scenes::VlkSceneEntityExtensions::GetEntityList(Velkin::Scenes::Base::TheScenes());
}

// The nth of that name, once it has loaded.
EntityPtr Find(const std::string& name, int nth = 0) {
  // The count goes down only at entities of that name: with nth 1 the first match is passed over
  // and the second is taken. One that is still loading gives null, just like a missing one, so
  // callers can wait for either.
  for (const EntityPtr& entity : All())
    if (entity->Name() == name && nth-- == 0) return entity->IsLoaded() ? entity : nullptr;
  return nullptr;
}

bool Plays(const EntityPtr& entity, const std::string& clip) {
  return entity->GetComponent<Animation::IAnimationInterface>()->IsPlayingAnimation(clip);
}

// The sum of the three colours, from 0 for black to 765 for white, at the pixel where the world
// point is seen.
int Brightness(const host::Picture& picture, const Vec3& world) {
  host::Vec2 point = sample::Tour::PointOf(world);
  host::Color32 color = picture.At(int(point.x), int(point.y));
  return color.r + color.g + color.b;
}

void Enter(sample::Tour& tour) {
  tour.OpenShowcase("Arena");
  // Asking for the raider with number 1 waits for two of them.
  tour.Until("everybody is there",
             [] { return Find("Sword.prefab") && Find("Hammer.prefab") && Find("Raider.prefab", 1) && Find("Warden.prefab"); });
  tour.Wait(1);
}

}  // namespace

STOP(arena, "a knight runs, casts his skills and changes his gear; a champion's states; leaving and entering again") {
  tour.ToServerList();
  Enter(tour);
  tour.Picture("ring");
  // Knight and champion share one prefab and differ only by their order in the list. These
  // pointers are for the first visit; after entering again the entities are looked up anew.
  EntityPtr knight = Find("Knight.prefab"), champion = Find("Knight.prefab", 1), raider = Find("Raider.prefab");
  tour.Check(Plays(knight, "Stand") && Plays(raider, "Stand") && Find("Warden.prefab")->Position().x > -1,
             "they stand, and the warden goes round");
  host::Camera* camera = host::Camera::Main();

  tour.TapText("Fireball");
  tour.Wait(0.35f);
  tour.Check(Plays(knight, "attack") && Find("ArenaGlint.prefab"), "the knight swings, and his sword glints");
  tour.Picture("swing");
  tour.Until("the shot is on its way",
             [] { return Find("ArenaFireball.prefab") && Find("ArenaFireball.prefab")->Position().x > 0.6f; });
  tour.Picture("shot");
  // The ear is made before the shot lands, so that the impact falls into what it hears.
  host::Ear ear;
  tour.Until("it hits", [] { return Find("ArenaBlast.prefab") != nullptr; });
  tour.Wait(0.1f);
  tour.Check(Plays(raider, "hit") && tour.Shows("-240"), "the raider is hit");
  tour.Picture("blast");
  tour.Wait(0.2f);
  tour.Check(ear.Level(70, 0.3f) > 0.01f, "the impact is heard");
  tour.Wait(1.5f);

  // View and brightness are taken before the skill, to compare with both during it and after it.
  Vec3 usual = camera->transform()->Position();
  int sand = Brightness(tour.Look(), {0.5f, 0, 1.3f});
  tour.TapText("Ultimate");
  tour.Wait(0.9f);
  tour.Check(tour.Shows("Wrath of the Skies") && glm::distance(camera->transform()->Position(), usual) > 3,
             "the skill has its name and its camera");
  tour.Picture("ultimate");
  tour.Wait(1.3f);
  host::Picture dark = tour.Picture("wrath");
  int floor = Brightness(dark, {0.5f, 0, 1.3f});
  // With sand at 600, the floor must be below 200 while the skill lasts, and the spot just above
  // the knight's head more than twice as bright as the floor.
  tour.Check(floor * 3 < sand &&
                 Brightness(dark, knight->RendererProvider()->GetBindingPoint("Head")->Position() + Vec3(0, 0.15f, 0)) > floor * 2,
             "the ring is dark, the knight is not");
  tour.Wait(1.5f);
  // The light counts as back above half of its former brightness, which leaves room for small
  // differences.
  tour.Check(glm::distance(camera->transform()->Position(), usual) < 0.1f && Brightness(tour.Look(), {0.5f, 0, 1.3f}) * 2 > sand,
             "view and light are back");

  tour.TapText("Blink");
  tour.Wait(0.5f);
  tour.Check(!knight->RendererProvider()->RenderVisible(), "the knight is gone");
  tour.Wait(1);
  tour.Check(knight->RendererProvider()->RenderVisible() && knight->Orientation().x < -0.9f, "and back, the other way round");

  tour.TapText("Run");
  tour.Until("he is on the mound", [&] { return knight->Position().y > 0.8f && knight->Orientation().x > 0.8f; });
  tour.Picture("mound");
  // Stopping shows in the clip: he no longer plays Run. The position afterwards tells that it
  // happened at the barricade.
  tour.Until("he stops", [&] { return !Plays(knight, "Run"); });
  tour.Check(knight->Position().x > -0.3f && knight->Position().x < 0.2f, "the barricade has stopped him");
  tour.Picture("barricade");

  tour.TapText("Wardrobe");
  // The cape alone is not enough, as other parts of the gear may still be loading.
  tour.Until("he has changed",
             [&] { return Find("Cape.prefab") && knight->GetComponent<Calvane::CalvaneSkinComponent>()->AllSkinLoaded(); });
  tour.Wait(2.5f);
  tour.Check(Plays(knight, "Run") && !Find("Sword.prefab") && !Find("FakeShadow.prefab"),
             "he runs on without his sword and his blot");
  tour.Picture("wardrobe");

  // Each tap moves the champion on to his next state, so the clips must be in the button's order.
  // With die as the last, the picture after the loop shows him dead.
  for (std::string clip : {"hit", "hitfly", "attack", "channel", "die"}) {
    tour.TapText("Champion");
    tour.Wait(0.3f);
    tour.Check(Plays(champion, clip), "the champion plays " + clip);
    if (clip == "channel") tour.Picture("channel");
  }
  tour.Wait(1);
  tour.Picture("death");
  tour.TapText("Grid");
  tour.Wait(1.5f);
  tour.Picture("grid");

  tour.TapText("Ultimate");
  // The skill took well over this half second above, so it is still running when the arena is
  // left.
  tour.Wait(0.5f);
  tour.LeaveShowcase();
  tour.Check(All().empty(), "leaving, even in the middle of a skill, removes every entity");
  Enter(tour);
  // Neither the cape nor the skill's name may survive from the first visit.
  tour.Check(Plays(Find("Knight.prefab"), "Stand") && !Find("Cape.prefab") && !tour.Shows("Wrath"),
             "the second time is as the first");
  tour.Picture("again");
  tour.LeaveShowcase();
}
