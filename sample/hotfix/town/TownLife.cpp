#include "sample/hotfix/town/TownLife.h"

#include "host/animation/Animator.h"
#include "host/base/Clock.h"
#include "host/objects/GameObject.h"
#include "host/window/Input.h"
#include "sample/hotfix/login/LoginMod.h"
#include "sample/hotfix/town/TownMod.h"
#include "ui/framework/facade/UI.h"

using host::Clock;
using host::Input;
using host::Vec3;
using VlkGame::Facade::UI;

namespace SlgGame::Hotfix {
namespace {

constexpr float Walk = 2.2f, Stride = 1.3f;  // metres a second: of a march, and of the clip
constexpr Vec3 Middle{0, 2.2f, -1}, BeforeGate{-2.6f, 1.7f, -20.4f}, Gate{0.5f, 1.15f, -14};
const std::string ServerList = LoginMod::ServerListName;

}  // namespace

REGISTER(TownLife);
REGISTER(TownMarch);

void TownLife::Start() {
  place_ = transform()->Position();
  if (auto* sails = host::GameObject::Find("/Mill/Sails")) sails_ = sails->transform();
}

void TownLife::Update() {
  float step = Clock::DeltaTime();
  time_ += step;
  float aside = UI::IsVisible(ServerList) ? 1.0f : 0.0f;
  aside_ += (aside - aside_) * std::min(step * 2.5f, 1.0f);
  host::Quat sway = host::FromEuler({0, 7 * std::sin(time_ * 0.12f), 0});
  near_ = std::clamp(near_ + (atGate ? step : -step), 0.0f, 1.0f);
  float down = glm::smoothstep(0.0f, 1.0f, near_);
  transform()->Position(glm::mix(Middle + sway * (place_ - Middle), BeforeGate, down));
  transform()->LookAt(glm::mix(Middle + sway * Vec3(-13 * aside_, 0, 0), Gate, down));
  if (sails_) sails_->LocalEulerAngles({0, 0, std::fmod(time_ * -35, 360.0f)});
}

void TownMarch::Start() {
  for (host::Transform* soldier : transform()->Children()) {
    column_.push_back(soldier->LocalPosition());
    auto* animator = soldier->GetComponent<host::Animator>();
    animator->Play("Walk");
    animator->Speed(Walk / Stride);
  }
}

void TownMarch::Update() {
  walked_ += Walk * Clock::DeltaTime();
  bool all = true;
  for (size_t i = 0; i < column_.size(); ++i) {
    float left = std::max(walked_ + column_[i].z, 0.0f);
    size_t at = 1;
    for (; at < way.size() && left > glm::distance(way[at - 1], way[at]); ++at) left -= glm::distance(way[at - 1], way[at]);
    host::Transform* soldier = transform()->Child(int(i));
    soldier->gameObject()->SetActive(at < way.size());
    if (at == way.size()) continue;
    all = false;
    host::Quat turn = host::LookRotation(way[at] - way[at - 1], {0, 1, 0});
    soldier->LocalRotation(glm::slerp(soldier->LocalRotation(), turn, 0.1f));
    soldier->LocalPosition(way[at - 1] + turn * Vec3(column_[i].x, 0, left));
  }
  if (all) host::Destroy(gameObject());
}

}  // namespace SlgGame::Hotfix
