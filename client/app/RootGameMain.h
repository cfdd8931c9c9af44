#pragma once
// The component on the first scene's start-up object: the first code of the game. Sets up what must be there before the
// engine, waits for the publisher's SDK and for the player's consent, in either order, and starts the application. Its
// object's child "UI Root" becomes the root of all screens.
#include <string>

#include "engine/core/STTask.h"
#include "host/objects/Component.h"

namespace SlgGame {

class GameMain;

class RootGameMain : public host::Component {
  DESCRIBE_AS("SlgGame.RootGameMain", RootGameMain, host::Component)

 public:
  static RootGameMain* Inst();
  Ref<GameMain> aotGameMain;

  // The steps of the start, in their order.
  void BaseInit();
  void RegSDKAction();
  void OnAcceptPrivacyProtocol();
  void SDKInitSuccess(const std::string& json);
  void CheckPermission();
  void OnSDKNotificationDialogOver(const std::string& result);
  STTask<> CheckAAB();
  STTask<> AppStart();

 protected:
  void Start() override;

 private:
  void SetUpLogs();
  void SetUpScreens();
  void SetUpDebugTools();

  bool acceptPrivacyProtocol = false, initSdkSucc = false, haveDoSdkInitLogic = false;
};

}  // namespace SlgGame
