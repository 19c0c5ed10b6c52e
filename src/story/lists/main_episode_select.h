#pragma once
#include "story/data/story_data.h"

class EpisodeNode;
class PlayPopUp;

// A plain list of episodes of the main story, all rows at once.
class MainEpisodeSelect : public Component {
 public:
  FIELDS(thumbnail, sideMenu, heroSelect, episodeSelectObj, teamName, episodeNode, content)

  // Adds a row for each.
  void Initialize(const std::vector<StoryData::Episode>& datas);

  void ShowEpisode() {}

  // "StoryHeroPelmora01" for the hero 201; empty for whoever has no stories.
  static std::string GetAssetName(int id);

 private:
  Ref<Object> thumbnail, sideMenu, heroSelect, episodeSelectObj, teamName;
  Ref<EpisodeNode> episodeNode;
  Ref<Object> content;
};

// A plain row that always offers to play, in a question of its own screen.
class MainEpisodeNode : public Component {
 public:
  FIELDS(newIcon, lockIcon, num, title, playPopUp)
  void Show(const StoryData::Episode& data, int n);

 private:
  Ref<Object> newIcon, lockIcon;
  Ref<Text> num, title;
  Ref<PlayPopUp> playPopUp;
};
