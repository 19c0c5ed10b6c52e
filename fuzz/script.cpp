// Any text as a scenario script: it is read to its end, and every message is put together.
#include <cstdlib>

#include "scenario/script/adv_message.h"
#include "scenario/script/script_words.h"
using namespace AdvEngine;

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  Ref<AdvScenarioAnalyzer> reader = new AdvScenarioAnalyzer;
  const std::string text = CleanUtf8({data, size});  // as the cipher hands it on
  reader->SetData(200, text);
  for (const ScenarioCommand& setting : reader->CreateCommandList())
    for (const std::string& word : setting.m_textList)
      if (ReadSeconds(word).value_or(0) > kLongestHold || (IsPlainName(word) && !PlainName(word))) std::abort();

  // No line is read more than twice, or a script could keep the player for ever.
  const int lines = AdvScenarioAnalyzer::CountOf(text, {"\n"}) + 1;
  for (int i = 0; i < 2 * lines + 1; ++i) {
    const ScenarioCommand record = reader->ReadScenarioCommand();
    if (record.m_commond == COMMAND::PAUSE) AdvMessage::Compose(record.m_textList, *reader);
  }
  if (reader->ReadScenarioCommand().m_commond != COMMAND::SCENARIO_END) std::abort();
  Loop::Reset();
  return 0;
}
