#pragma once
// What a web server gives to the players of all versions of an application:
//
//   version/alpha/android_1_0_0.txt   the version page, which the game reads at its start: it names the two maps of a release
//   content/android/                  bundle maps of updates, and the files that they list
//   content/android/1_0_0/            the same of optional content
//   packages/1_0_0/                   the bundle maps of all packages that players may have
//
// Files are named by what is in them and never change: whatever a network on the way keeps of them stays right, and all versions
// share the folder. Only the version page is written anew. What none has named for 30 days goes.
#include <string>
#include <vector>

namespace host {

// Makes a release of two folders of content (see PackFolder) and puts it into the folder `to`. Its version page comes last: when
// something goes wrong before, players still get the last release.
void Publish(const std::string& packaged, const std::string& update, const std::string& optional, const std::string& to,
             const std::string& version);

// The first step: packs an update into a folder of its own. What the application has in an older version, in its folder
// `packaged`, becomes a patch where that is smaller; but for what differs in one of the `others`, the bundle maps of packages that
// players have, too. Gives the name of the bundle map, without ".txt".
std::string PublishContent(const std::string& from, const std::string& packaged, const std::string& to,
                           const std::vector<std::string>& others = {});

}  // namespace host
