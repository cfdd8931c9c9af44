#pragma once
// The launch screen: a bar, what is being done, and the version. It shows while the game updates, starts and restarts, and
// goes once the progress is full and the game asked to hide it, in either order. Main thread only.
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/objects/GameObject.h"

namespace host {
class Slider;
class Text;
}  // namespace host

namespace SlgGame {

class VideoBackground;

class ResSyncLoading : public host::Tracked {
 public:
  // Begins to read the screen in the background.
  static void ReadAhead();
  // Makes the screen, and the launch video behind it.
  static void PreloadUI();
  static Ref<VideoBackground> videoBackGround;

  ResSyncLoading() { PrepareUI(); }
  ~ResSyncLoading() { Dispose(); }

  void PrepareUI();
  void BeginLoad();
  void Update();
  void Dispose() { HideLoadingUI(); }
  bool IsActive() const { return bool(_rootGo); }

  // The last three characters come one by one: texts end in "...".
  void ShowTips(const std::string& tips);
  // A bar that fills by itself: up to `targetProgress` in `time` seconds.
  void ShowLaunchUI(const std::string& tips, float time, float targetProgress);
  void SetProgressInfo(float pb);
  void SetProgressInfo(int64_t now, int64_t max);  // with the sizes
  static std::string GetSizeShow(int64_t bytes);
  float GetLaunchProgress() const;
  void ShowClientVersion();

  // How the update goes. This screen shows none of it beyond the tips and the bar.
  void ShowUpdateAlert(int64_t totalsize) {}
  void OnStratOrEndDownload(bool start) {}
  void OnUpdateRes(const std::vector<std::string>& bundles) {}

  void LaunchComplete();
  void HideAllUI() { LogicHide(true); }
  bool ProgressFullHide() const { return progressFullHide; }
  void ProgressFullHide(bool full);
  bool LogicHide() const { return logicHide; }
  void LogicHide(bool hide);

  // The bar and the tips give way while the launch video shows.
  static bool IsVideoBgPlayed();
  void OnVideoBgPlayed() { ShowLoadingPart(false); }
  void OnVideoBgPlayEnd() { ShowLoadingPart(true); }

 private:
  void ShowLoadingPart(bool show);
  void SetProcessValue(float value);
  void SetProcessText(const std::string& text);
  void FakeProgress();
  void HideLoadingUI();
  void HideWhenDone();

  Ref<host::GameObject> _rootGo, _loadingRootGo;
  Ref<host::Slider> _processSlider;
  Ref<host::Text> _processText, _txtTips, _txtClientVersion;

  std::u16string _tips;
  size_t _tipsEndIndex = 0;
  float _tipsAnimCurTime = 0;
  float _totalTime = 0, _targetProgress = 0, _progressTime = 0;
  bool progressFullHide = false, logicHide = false;
};

}  // namespace SlgGame
