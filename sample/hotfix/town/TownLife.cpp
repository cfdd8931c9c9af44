/*
 * Moves the town's camera between two poses and turns the mill's sails. The place where Start
 * finds the camera swings about Middle; near_ blends that swing into the pose before the gate, and
 * aside_ shifts the view for the server list.
 */
#include "sample/hotfix/town/TownLife.h"

#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "sample/hotfix/login/LoginMod.h"
#include "ui/framework/facade/UI.h"

using host::Clock;
using host::Vec3;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr Vec3 Middle{0, 2.2f, -1}, BeforeGate{-2.6f, 1.7f, -20.4f}, Gate{0.5f, 1.15f, -14};
const std::string ServerList = LoginMod::ServerListName;

}  // namespace

REGISTER(TownLife);

void TownLife::Start() {
  place_ = transform()->Position();
  if (auto* sails = host::GameObject::Find("/Mill/Sails")) sails_ = sails->transform();
}

void TownLife::Update() {
  float step = Clock::DeltaTime();
  time_ += step;
  float aside = UI::IsVisible(ServerList) ? 1.0f : 0.0f;
  aside_ += (aside - aside_) * std::min(step * 2.5f, 1.0f);
  // Seven degrees to either side; a full swing takes 2π / 0.12, about 52 seconds.
  host::Quat sway = host::FromEuler({0, 7 * std::sin(time_ * 0.12f), 0});
  // The way down or up takes one second, and a change of atGate midway turns it round from where
  // it is.
  near_ = std::clamp(near_ + (atGate ? step : -step), 0.0f, 1.0f);
  float down = glm::smoothstep(0.0f, 1.0f, near_);
  transform()->Position(glm::mix(Middle + sway * (place_ - Middle), BeforeGate, down));
  transform()->LookAt(glm::mix(Middle + sway * Vec3(-13 * aside_, 0, 0), Gate, down));
  if (sails_) sails_->LocalEulerAngles({0, 0, std::fmod(time_ * -35, 360.0f)});
}

}  // namespace SlgGame::Hotfix
