#include "story/lists/main_episode_select.h"

#include <fmt/format.h>

#include "story/lists/episode_node.h"
#include "story/popups/play_pop_up.h"

REGISTER(MainEpisodeSelect, Component)
REGISTER(MainEpisodeNode, Component)

void MainEpisodeSelect::Initialize(const std::vector<StoryData::Episode>& datas) {
  for (int i = 0; i < std::ssize(datas); ++i)
    Copy(episodeNode->GetObject(), content)->Get<EpisodeNode>()->Show(datas[i], i);
}

std::string MainEpisodeSelect::GetAssetName(int id) {
  static constexpr struct {
    int id, heroes;
    const char* word;
  } teams[] = {{2, 5, "Pelmora"}, {3, 4, "Zor"},     {4, 4, "Vizadozu"},
               {5, 3, "Quenvar"}, {6, 3, "Dolvine"}, {7, 2, "Marrowin"}};

  const int member = id % 100;
  for (const auto& team : teams)
    if (team.id == id / 100 && member >= 1 && member <= team.heroes)
      return fmt::format("StoryHero{}{:02}", team.word, member);
  return "";
}

void MainEpisodeNode::Show(const StoryData::Episode& data, int n) {
  newIcon->SetActive(data.isNew);
  lockIcon->SetActive(data.isLock);
  title->text = data.Title;
  num->text = std::to_string(n);
  Get<Button>()->clicked.Set({this, [this, data] { playPopUp->Show(data); }});
  GetObject().SetActive(true);
}
