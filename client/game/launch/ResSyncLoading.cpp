/*
 * Drives the launch screen: finds its nodes by path, writes tips, percentage and version, and
 * takes it down again. PreloadUI comes first, as PrepareUI only finds a screen that exists already
 * and then hooks this object into the Game facade. Progress comes either from real numbers through
 * SetProgressInfo or from a timer that calls FakeProgress. The screen goes once progressFullHide
 * and logicHide are both set: their setters call HideWhenDone, and HideLoadingUI does the work.
 */
#include "game/launch/ResSyncLoading.h"

#include <algorithm>

#include "engine/core/D.h"
#include "engine/core/TimerMod.h"
#include "facade/Game.h"
#include "facade/ZDebug.h"
#include "game/launch/VideoBackground.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/base/Clock.h"
#include "host/base/Format.h"
#include "host/base/Text.h"
#include "host/canvas/Canvas.h"
#include "host/canvas/Slider.h"
#include "host/canvas/Text.h"
#include "host/draw/Camera.h"
#include "resources/GameConfig.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/UIUtils.h"

using host::GameObject;
using SlgGame::Facade::Game;
using VlkGame::TimerMod;

namespace SlgGame {
namespace {

constexpr const char *kLaunch = "UI-Launch", *kLaunchTemplate = "Launch/LaunchUI/UI-Launch";
constexpr size_t kTailLength = 3;
constexpr float kTailStep = 0.3f, kFakeStep = 0.08f, kStartProgress = 0.02f;

// `root` must not be null; a missing node or component gives null.
template <class T>
T* Node(GameObject* root, std::string_view path) {
  host::Transform* found = root->transform()->Find(path);
  return found ? found->GetComponent<T>() : nullptr;
}

std::shared_ptr<host::AssetRequest> readAhead;

}  // namespace

Ref<VideoBackground> ResSyncLoading::videoBackGround;

void ResSyncLoading::ReadAhead() {
  if (host::AssetBundle* bundle = host::BuiltIn::Bundle()) readAhead = bundle->LoadAsync(std::string(kLaunchTemplate) + ".prefab");
}

void ResSyncLoading::PreloadUI() {
  // The exchange empties the holder, so the request is let go after this line and a second
  // PreloadUI doesn't use it again.
  if (auto reading = std::exchange(readAhead, nullptr)) reading->Asset();
  VlkGame::FrameMgr::Inst().ShowUI(true);  // a story that is cut short may have hidden all screens
  GameObject* screen = UIUtils::PreloadUI(kLaunch, kLaunchTemplate);
  videoBackGround = VideoBackground::PreloadUI();
  if (videoBackGround) videoBackGround->SetBackgroundSize(-1, -1);
  host::Transform* bar = screen ? screen->transform()->Find("Root/LoadingUI/LoadingJindutiao") : nullptr;
  if (bar) bar->gameObject()->SetActive(false);
}

// Looks up and hooks everything once per screen. While the screen lives, a further call only turns
// the bar on; after HideLoadingUI the next call starts afresh.
void ResSyncLoading::PrepareUI() {
  if (_rootGo) {
    if (_processSlider) _processSlider->gameObject()->SetActive(true);
    return;
  }
  _rootGo = GameObject::Find("/UI Root/UI-Launch");
  if (!_rootGo) {
    VlkGame::D::Error("[ResSyncLoading] UI-Launch is null]");
    return;
  }
  GameObject* camera = GameObject::Find("UICamera");
  if (auto* canvas = _rootGo->GetComponent<host::Canvas>(); canvas && camera)
    canvas->WorldCamera(camera->GetComponent<host::Camera>());
  host::Transform* loading = _rootGo->transform()->Find("Root/LoadingUI");
  _loadingRootGo = loading ? loading->gameObject() : nullptr;
  _processSlider = Node<host::Slider>(_rootGo, "Root/LoadingUI/LoadingJindutiao");
  _processText = Node<host::Text>(_rootGo, "Root/LoadingUI/Text/JinduPercent");
  _txtTips = Node<host::Text>(_rootGo, "Root/LoadingUI/TxtTips");
  _txtClientVersion = Node<host::Text>(_rootGo, "Root/ImgVersion/TxtClientVersion");
  ShowLoadingPart(false);
  SetProcessText("");
  SetProcessValue(0);
  ShowTips("");
  if (_txtClientVersion) _txtClientVersion->text("");

  // HideLoadingUI empties these again after it has destroyed the screen.
  Game::ShowLaunch = {this, &ResSyncLoading::ShowLaunchUI};
  Game::GetLaunchProgress = {this, &ResSyncLoading::GetLaunchProgress};
  Game::HideAllResSyncLoading = {this, &ResSyncLoading::HideAllUI};
  Game::OnResSyncLoadingComplete = {this, &ResSyncLoading::LaunchComplete};
  Game::OnVideoBgPlayed = {this, &ResSyncLoading::OnVideoBgPlayed};
  Game::OnVideoBgPlayEnd = {this, &ResSyncLoading::OnVideoBgPlayEnd};
  Game::IsVideoBgPlayed = &ResSyncLoading::IsVideoBgPlayed;
}

void ResSyncLoading::HideLoadingUI() {
  // Before the check for a screen, so the timer ends even if the screen has gone already.
  TimerMod::RemoveTimeaction({this, &ResSyncLoading::FakeProgress});
  if (!_rootGo) return;
  host::DestroyNow(_rootGo);  // also while a story hides all screens
  _rootGo = _loadingRootGo = nullptr;
  Game::ShowLaunch = nullptr;
  Game::GetLaunchProgress = nullptr;
  Game::HideAllResSyncLoading = nullptr;
  Game::OnResSyncLoadingComplete = nullptr;
  Game::OnVideoBgPlayed = nullptr;
  Game::OnVideoBgPlayEnd = nullptr;
  Game::IsVideoBgPlayed = nullptr;
}

void ResSyncLoading::BeginLoad() {
  progressFullHide = logicHide = false;  // of the last launch
  PrepareUI();
  ShowLoadingPart(true);
  SetProcessValue(0);
  SetProcessText("");
}

void ResSyncLoading::ShowLoadingPart(bool show) {
  if (_loadingRootGo) _loadingRootGo->SetActive(show);
}

void ResSyncLoading::SetProcessText(const std::string& text) {
  if (_processText) _processText->text(text);
}

// An empty bar doesn't show.
void ResSyncLoading::SetProcessValue(float value) {
  if (!_processSlider) return;
  // A negative value leaves bar and percentage shown or hidden as they were. Otherwise 0 hides
  // both and 0.02 shows both.
  if (value >= 0 && _processSlider->gameObject()->ActiveSelf() != (value > 0)) {
    _processSlider->gameObject()->SetActive(value > 0);
    if (_processText) _processText->gameObject()->SetActive(value > 0);
  }
  _processSlider->Value(value);
}

void ResSyncLoading::ShowTips(const std::string& tips) {
  // PrepareUI calls back here with an empty text, but only once _rootGo is set, so this doesn't go
  // round in circles.
  if (!_rootGo) PrepareUI();
  if (!_txtTips) return;
  _tips = host::ToUtf16(tips);
  _txtTips->gameObject()->SetActive(!tips.empty());
  if (tips.empty()) return;
  // "Loading..." has 10 characters, so it starts as "Loading" with the end at 7. A text shorter
  // than three starts empty.
  _tipsEndIndex = _tips.size() - std::min(_tips.size(), kTailLength);
  _tipsAnimCurTime = 0;
  _txtTips->text(host::ToUtf8(_tips.substr(0, _tipsEndIndex)));
  // New tips start a new step, so the bar goes back to nothing. Set progress after the tips, not
  // before.
  SetProcessValue(0);
  SetProcessText("");
}

// Every 0.3 seconds one more character shows. For "Loading..." the end goes 7, 8, 9, 10 and, as 11
// is too far, back to 7.
void ResSyncLoading::Update() {
  if (!_rootGo || !_rootGo->ActiveInHierarchy() || _tips.empty() || !_txtTips) return;
  _tipsAnimCurTime += host::Clock::RealDeltaTime();
  if (_tipsAnimCurTime < kTailStep) return;
  _tipsAnimCurTime = 0;
  if (++_tipsEndIndex > _tips.size()) _tipsEndIndex = _tips.size() - std::min(_tips.size(), kTailLength);
  _txtTips->text(host::ToUtf8(_tips.substr(0, _tipsEndIndex)));
}

void ResSyncLoading::ShowLaunchUI(const std::string& tips, float time, float targetProgress) {
  if (!_rootGo) return;
  progressFullHide = logicHide = false;
  ShowLoadingPart(true);
  ShowTips(tips);
  // Needed besides ShowTips, which leaves the bar alone when the tips are empty.
  SetProcessValue(0);
  _progressTime = 0;
  _totalTime = time;
  _targetProgress = targetProgress;
  // Nothing to fill, and FakeProgress would divide by zero. The screen stays until
  // LogicHide(true), as logicHide was just cleared.
  if (time <= 0) return ProgressFullHide(true);
  // The first step is taken at once, so the bar shows without waiting for the timer.
  FakeProgress();
  TimerMod::SetTimeout({this, &ResSyncLoading::FakeProgress}, kFakeStep, true);
}

// With 8 seconds and a target of 0.9 the first step gives 0.009, raised to 0.02, and after 4
// seconds it is 0.45. Such a bar rests at 0.9 with the timer still on; only a target of 1 or more
// ends it from here.
void ResSyncLoading::FakeProgress() {
  _progressTime += kFakeStep;
  float value = std::max(kStartProgress, std::min(1.0f, _progressTime / _totalTime) * _targetProgress);
  if (value >= 1) ProgressFullHide(true);
  SetProgressInfo(value);
}

void ResSyncLoading::SetProgressInfo(float pb) {
  if (!_rootGo) return;
  SetProcessValue(pb);
  SetProcessText(pb >= 1 ? "100%" : host::Format("{0:F1}%", pb * 100));
}

void ResSyncLoading::SetProgressInfo(int64_t now, int64_t max) {
  if (!_rootGo) return;
  // Divided as doubles, and 0 when the total isn't known. 512 of 2048 bytes reads
  // "25.0%[512Bytes/2.0Kb]".
  float value = max > 0 ? std::min(float(double(now) / double(max)), 1.0f) : 0;
  SetProcessValue(value);
  SetProcessText(host::Format("{0:F1}%[{1}/{2}]", value * 100, GetSizeShow(now), GetSizeShow(max)));
}

// 1536 gives "1.5Kb". Mb is the largest unit, so 3 GB reads "3072.0Mb".
std::string ResSyncLoading::GetSizeShow(int64_t bytes) {
  if (bytes < 1024) return host::ToText(bytes) + "Bytes";
  if (bytes < 1024 * 1024) return host::ToText(double(bytes) / 1024, "0.0") + "Kb";
  return host::ToText(double(bytes) / (1024 * 1024), "0.0") + "Mb";
}

float ResSyncLoading::GetLaunchProgress() const { return _processSlider ? _processSlider->Value() : 0; }

void ResSyncLoading::ShowClientVersion() {
  if (_txtClientVersion && !SlgGame::Facade::ZDebug::IsDebug)
    _txtClientVersion->text("version : v" + GameConfig::CLIENT_CODEVERSION);
}

void ResSyncLoading::LaunchComplete() {
  // Filled first, since the next call may destroy the screen at once.
  SetProgressInfo(1);
  ProgressFullHide(true);
}

void ResSyncLoading::ProgressFullHide(bool full) {
  progressFullHide = full;
  if (full) TimerMod::RemoveTimeaction({this, &ResSyncLoading::FakeProgress});
  HideWhenDone();
}
void ResSyncLoading::LogicHide(bool hide) {
  logicHide = hide;
  HideWhenDone();
}
// Whichever of the two flags is set last takes the screen down.
void ResSyncLoading::HideWhenDone() {
  if (progressFullHide && logicHide) HideLoadingUI();
}

// True as soon as the video is asked for and accepted, before its first frame is there.
bool ResSyncLoading::IsVideoBgPlayed() { return videoBackGround && videoBackGround->VideoStatus() == VideoBgStatus::Show; }

}  // namespace SlgGame
