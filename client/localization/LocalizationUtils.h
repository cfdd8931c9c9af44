/*
 * Gives compile-time names to the keys under which launch, update, download and connection texts
 * and their button labels are looked up. The struct holds no state and needs no object; its
 * members point to string literals that live as long as the program, so nobody copies or frees
 * them. A lookup goes by the value, and the value doesn't always follow the member's name. A
 * member can therefore be renamed freely, while a changed value must change wherever a text is
 * stored under it.
 */
#pragma once

namespace SlgGame {

// Keys of the texts that show before the language tables can be read.
struct LocalizationUtils {
  static constexpr const char* TEST_WITH_PARAM = "test_with_param";
  static constexpr const char* TIPS_CHECKING_UPDATE = "tips_checking_update";
  static constexpr const char* TIPS_LOADING = "tips_loading";
  static constexpr const char* TIPS_FILE_COMPARING = "tips_file_comparing";
  static constexpr const char* TIPS_MOTHER_BAG_OLDER = "tips_mother_bag_older";
  static constexpr const char* TIPS_MOTHER_BAG_TOO_OLD = "tips_mother_bag_too_old";
  static constexpr const char* TIPS_DOWNLOADING = "tips_downloading";
  static constexpr const char* TIPS_EMPTYDEF = "tips_emptydef";
  static constexpr const char* TIPS_NETERROR = "tips_neterror";
  static constexpr const char* TIPS_TOP_NUMBER = "tips_top_number";
  static constexpr const char* TIPS_PLAYER_PRIVACY = "tips_player_privacy";
  static constexpr const char* TIPS_DOWNLOAD_ERROR = "tips_download_error";
  // The text is stored under tips_quit_error: here the key doesn't follow the member's name, so
  // search for the value and not for the name.
  static constexpr const char* TIPS_LOAD_ERROR = "tips_quit_error";
  static constexpr const char* TIPS_GOOGLE_ACCOUNT_UNLOGIN = "tips_google_account_unlogin";
  static constexpr const char* TIPS_PUSH_CONTENT = "tips_push_content";
  static constexpr const char* TIPS_CONNECT_UNSTABLE = "tips_connect_unstable";
  static constexpr const char* TIPS_CONNECT_UNSTABLE_QUIT = "tips_connect_unstable_quit";
  static constexpr const char* LAUNCH_DECOMPRESSING_PATCH = "launch_decompressing_patch";
  static constexpr const char* LAUNCH_STARTING = "launch_starting";
  static constexpr const char* LAUNCH_DOWNLOADING_FF = "launch_downloading_ff";
  static constexpr const char* LAUNCH_DOWNLOADING_OD = "launch_downloading_od";
  static constexpr const char* LAUNCH_CHECKING_UPDATES = "launch_checking_updates";
  static constexpr const char* LAUNCH_CHECKING_UPDATES_TIP1 = "launch_checking_updates_tip1";
  static constexpr const char* LAUNCH_CHECKING_UPDATES_TIP2 = "launch_checking_updates_tip2";
  static constexpr const char* LAUNCH_CHECKING_UPDATES_TIP3 = "launch_checking_updates_tip3";
  static constexpr const char* LAUNCH_DOWNLOADING_UPDATES = "launch_downloading_updates";
  static constexpr const char* LAUNCH_PRELOADING = "launch_preloading";
  static constexpr const char* TITLE_TIPS = "title_tips";
  static constexpr const char* TITLE_NETERROR = "title_neterror";
  // From here to CONTENT_SERVERMAP_EXCEPTION the names begin with CONTENT but the keys with
  // connect, as in CONTENT_FORCEUPDATE and connect_forceupdate. A key built from the name would
  // miss all seven.
  static constexpr const char* CONTENT_FORCEUPDATE = "connect_forceupdate";
  static constexpr const char* CONTENT_DISKUNENOUGH = "connect_diskunenough";
  static constexpr const char* CONTENT_UPDATETIPS = "connect_updatetips";
  static constexpr const char* CONTENT_MAINTAINED = "connect_maintained";
  static constexpr const char* CONTENT_VERSIONNOTFIND = "connect_versionnotfind";
  static constexpr const char* CONTENT_CONNECTION_EXCEPTION = "connect_connection_exception";
  static constexpr const char* CONTENT_SERVERMAP_EXCEPTION = "connect_servermap_exception";
  // Name and key agree again from here on. This key differs from the connect_maintained of
  // CONTENT_MAINTAINED, so the two can carry different texts.
  static constexpr const char* CONNECT_UNDER_MAINTENANCE = "connect_under_maintenance";
  static constexpr const char* BTN_GO = "btn_go";
  static constexpr const char* BTN_YES = "btn_yes";
  static constexpr const char* BTN_NO = "btn_no";
  static constexpr const char* BTN_RETRY = "btn_retry";
  static constexpr const char* BTN_GO_UPDATE = "btn_go_update";
  static constexpr const char* BTN_CARRY_ON = "btn_carry_on";
  static constexpr const char* BTN_DISAGREE = "btn_disagree";
  static constexpr const char* BTN_AGREE = "btn_agree";
  static constexpr const char* BTN_DOWNLOAD = "btn_download";
  static constexpr const char* BTN_REFUSE = "btn_refuse";
  static constexpr const char* BTN_GO_OPEN = "btn_go_open";
};

}  // namespace SlgGame
