/*
 * Puts a scaffold at a house, moves it on frame by frame and then swaps the house's model for the
 * manor. SendTo opens the one site, GoOn drives its progress from 0 to 1, and the end of the swap
 * closes it; Leave jumps to the result. The site refers to the house, so Leave or Forget must come
 * before the house goes.
 */
#include "sample/hotfix/home/Builders.h"

#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/map/News.h"
#include "worldmap/objects/home/CastleBuildingEffectControl.h"

namespace SlgGame::Hotfix {

struct Builders::Site : host::Tracked {
  explicit Site(IHomeBuildingModel& building) : house(building), ground(host::GameObject::Create("BuildingSite")) {
    const host::Transform* place = house.GameObject()->transform();
    ground->transform()->Rotation(place->Rotation());
    scaffold.ShowBuildingAnimation(ground, "Scaffold.prefab", place->LocalScale().x, 0, 0, house.Position(), {});
  }
  ~Site() { host::Destroy(ground); }

  IHomeBuildingModel& house;
  float progress = 0;
  CastleLegacy::CastleBuildingEffectControl scaffold;
  Ref<host::GameObject> ground;
};

// Defined here because unique_ptr needs the whole of Site to destroy it.
Builders::Builders() = default;
Builders::~Builders() = default;

void Builders::SendTo(IHomeBuildingModel& house) {
  if (house.ResName() != "House.prefab" && house.ResName() != "Cottage.prefab") return;
  News::Say("news_builders");
  if (!site_) site_ = std::make_unique<Site>(house);
}

void Builders::GoOn() {
  constexpr float kSeconds = 4.5f;
  // From 1 on the swap has been asked for and the site only waits for done, so it isn't asked for
  // again.
  if (!site_ || site_->progress >= 1) return;
  site_->progress += host::Clock::DeltaTime() / kSeconds;
  if (site_->progress < 1) return site_->scaffold.ChangeBuildingAnimation(site_->progress);
  // Noted before the swap, so a town built anew meanwhile already gets the manor.
  manors_.insert(site_->house.ObjID());
  Func<void> done{site_.get(), [this] {
                    News::Say("news_manor");
                    site_.reset();
                  }};
  site_->house.SwitchRes(kManor, 0, done);
}

void Builders::Leave() {
  if (site_ && site_->progress < 1) {
    manors_.insert(site_->house.ObjID());
    site_->house.SwitchRes(kManor, 0, {});
  }
  site_.reset();
  for (const char* news : {"news_builders", "news_manor"}) News::TakeBack(Lang::Get(news));
}

void Builders::Forget() {
  site_.reset();
  manors_.clear();
}

}  // namespace SlgGame::Hotfix
