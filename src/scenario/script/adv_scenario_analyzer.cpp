#include "scenario/script/adv_scenario_analyzer.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/crypt_util.h"
#include "app/scenes.h"
#include "app/texts.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "net/www_manager.h"
#include "scenario/script/script_words.h"

namespace AdvEngine {
namespace {
constexpr std::string_view kSpeakerOpens = "【", kSpeakerCloses = "】";

// "<NAME>" for every command, in their order.
const std::vector<std::string>& commandTable() {
  static const std::vector<std::string> table = [] {
    std::vector<std::string> entries;
    for (COMMAND command : AllOf<COMMAND>()) entries.push_back(fmt::format("<{}>", ToText(command)));
    return entries;
  }();
  return table;
}

// "<NAME".
std::string_view Opening(COMMAND command) {
  const std::string_view entry = commandTable()[std::size_t(command)];
  return entry.substr(0, entry.size() - 1);
}

std::optional<COMMAND> FindCommand(std::string_view line) {
  if (!Contains(line, "<")) return std::nullopt;
  for (std::size_t i = 0; i < commandTable().size(); ++i)
    if (Contains(line, Opening(COMMAND(i)))) return COMMAND(i);
  return std::nullopt;
}

// Of a line that names no command: it was meant as one, and is nothing for the player to read.
bool LooksLikeCommand(std::string_view line) {
  return line.size() > 1 && line[0] == '<' && line[1] >= 'A' && line[1] <= 'Z';
}

std::string WithoutBrackets(std::string_view line) { return ReplaceAll(ReplaceAll(line, "<", ""), ">", ""); }

// What a player has typed must not become a tag of the text around it.
std::string WithoutMarkup(std::string_view name) { return ReplaceAll(ReplaceAll(name, "<", "＜"), ">", "＞"); }
}  // namespace

const std::string& AdvScenarioAnalyzer::ScenarioCommand::Arg(std::size_t index) const {
  static const std::string none;
  return index < m_textList.size() ? m_textList[index] : none;
}

// ---- fetching -------------------------------------------------------------------------------------------------------

void AdvScenarioAnalyzer::Initialize(std::string scenario, Callback<void()> complete) {
  const Callback<void()> failed{this, [this, scenario, complete] { OfferRetry(scenario, complete); }};
  if (!IsPlainName(scenario)) {
    Log::Error("no name for a script: \"" + scenario + "\"");
    return failed();
  }
  const auto decipher = [this, complete, failed](int rc, std::string body) {
    const auto text = CryptUtil::Decrypt(body);
    if (!text) return failed();
    SetData(rc, *text, complete);
  };
  WWWManager::RequestFromAssetBundle("adv_script/crypt/" + scenario + ".txt", {}, {this, decipher}, failed);
}

void AdvScenarioAnalyzer::OfferRetry(const std::string& scenario, Callback<void()> complete) {
  using Choice = ErrorPopUpManager::Button;
  ErrorPopUpManager::OpenPopUp(
      ErrorPopUpManager::PopUpType::Error, "通信エラー", "通信エラーが発生しました。",
      Choice{"リトライ", {this, [this, scenario, complete] { Initialize(scenario, complete); }}},
      Choice{"タイトルへ", {anyone, [] { BackToTitle(); }}});
}

void AdvScenarioAnalyzer::BackToTitle() { AppSceneManager::ChangeScene<TitleScene>(true); }

void AdvScenarioAnalyzer::SetData(int, const std::string& text, Callback<void()> complete) {
  m_scenarioList = SplitText(text, '\n');
  for (std::string& line : m_scenarioList) {
    line.resize(std::min(line.size(), line.find("//")));
    std::erase_if(line, [](char c) { return c == '\t' || c == '\r'; });
  }
  m_scenarioIndex = 0;
  complete();
}

// ---- reading --------------------------------------------------------------------------------------------------------

ScenarioCommand AdvScenarioAnalyzer::ReadScenarioCommand() {
  ScenarioCommand record;
  // A line that ends a message without being part of it is read again by the next call.
  for (std::size_t i = m_scenarioIndex; i < m_scenarioList.size(); ++i) {
    const std::string& line = m_scenarioList[i];
    if (line.empty()) {
      if (record.m_textList.empty()) continue;
      m_scenarioIndex = i + 1;
      return AsMessage(std::move(record));
    }
    if (const auto command = FindCommand(line)) {
      m_scenarioIndex = m_messageFlag ? i : i + 1;
      return m_messageFlag ? AsMessage(std::move(record)) : AsCommand(std::move(record), *command, line);
    }
    if (Contains(line, kSpeakerOpens)) {
      if (m_messageFlag || !record.m_textList.empty()) {
        m_scenarioIndex = i;
        return AsMessage(std::move(record));
      }
      OpenMessage(line);
    } else if (!LooksLikeCommand(line)) {
      record.m_textList.push_back(line);
    }
  }
  m_scenarioIndex = m_scenarioList.size();
  return record;
}

ScenarioCommand AdvScenarioAnalyzer::ReadScenarioCommand(const std::string& commandStr) {
  if (const auto command = FindCommand(commandStr))
    return m_messageFlag ? AsMessage({}) : AsCommand({}, *command, commandStr);
  ScenarioCommand record;
  if (Contains(commandStr, kSpeakerOpens) && !m_messageFlag)
    OpenMessage(commandStr);
  else if (!commandStr.empty())
    record.m_textList.push_back(commandStr);
  return record;
}

ScenarioCommand AdvScenarioAnalyzer::AsMessage(ScenarioCommand record) {
  m_messageFlag = false;
  record.m_commond = COMMAND::PAUSE;
  record.m_senderName = m_senderName;
  return record;
}

ScenarioCommand AdvScenarioAnalyzer::AsCommand(ScenarioCommand record, COMMAND command, const std::string& line) const {
  record.m_commond = command;
  record.m_senderName = m_senderName;
  if (Contains(line, commandTable()[std::size_t(command)])) return record;
  const auto fields = SplitText(ReplaceAll(ReplaceAll(line, Opening(command), ""), ">", ""), ',');
  if (!fields.empty()) record.m_textList.insert(record.m_textList.end(), fields.begin() + 1, fields.end());
  return record;
}

void AdvScenarioAnalyzer::OpenMessage(std::string_view speakerLine) {
  speakerLine.remove_prefix(speakerLine.find(kSpeakerOpens) + kSpeakerOpens.size());
  m_senderName = speakerLine.substr(0, std::min(speakerLine.find(kSpeakerCloses), speakerLine.find(kSpeakerOpens)));
  m_messageFlag = true;
}

std::vector<ScenarioCommand> AdvScenarioAnalyzer::CreateCommandList() const {
  std::vector<ScenarioCommand> records;
  for (std::size_t i = 0; i < m_scenarioList.size(); ++i) {
    const std::string& line = m_scenarioList[i];
    if (!Contains(line, "<") || Contains(line, "color")) continue;
    if (const auto command = ScenarioCommandAnalys(line))
      records.push_back({*command, "", SplitText(WithoutBrackets(line), ',')});
    else
      Log::Error(fmt::format("line {} of the script names no command: {}", i + 1, line));
  }
  return records;
}

std::optional<COMMAND> AdvScenarioAnalyzer::ScenarioCommandAnalys(std::string_view str) {
  const auto& table = commandTable();
  const auto entry = std::ranges::find(table, "<" + WithoutBrackets(str.substr(0, str.find(','))) + ">");
  if (entry == table.end()) return std::nullopt;
  return COMMAND(entry - table.begin());
}

int AdvScenarioAnalyzer::CountOf(std::string_view target, const std::vector<std::string>& strArray) {
  int count = 0;
  for (const std::string& part : strArray) {
    if (part.empty()) continue;
    for (auto at = target.find(part); at != target.npos; at = target.find(part, at + part.size())) ++count;
  }
  return count;
}

// ---- the heroine's names --------------------------------------------------------------------------------------------

void AdvScenarioAnalyzer::SetHeroineName() {
  const DB::UserProfile* profile = OwnProfile();
  if (!profile) return;
  if (!profile->last_name.empty()) HeroineLastName = profile->last_name;
  if (!profile->first_name.empty()) HeroineFirstName = profile->first_name;
}

std::string AdvScenarioAnalyzer::ReplacePlaceholders(std::string_view text) const {
  const std::string withLastName = ReplaceAll(text, "『霧野』", WithoutMarkup(HeroineLastName));
  return ReplaceAll(withLastName, "『紗月』", WithoutMarkup(HeroineFirstName));
}

std::string AdvScenarioAnalyzer::CheckHeroineName(std::string_view text) const {
  const std::string replaced = ReplacePlaceholders(text);
  return replaced == "紗月" ? WithoutMarkup(HeroineFirstName) : replaced;
}
}  // namespace AdvEngine
