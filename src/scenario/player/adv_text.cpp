#include "scenario/player/adv_text.h"

#include <algorithm>

#include "app/game_const.h"
#include "app/game_setting.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/menu.h"
#include "scenario/script/adv_message.h"

REGISTER(AdvEngine::AdvText, Component)

namespace AdvEngine {
namespace {
constexpr float waitNum = 1;  // seconds that auto mode leaves for reading
}

Ref<AdvPanelBase> AdvText::Panel() {
  Ref<AdvPanelBase> named = tutorialMode ? tutorialAdvPanel : advPanel;
  return named ? named : GetObject().GetAbove<AdvPanelBase>();
}

void AdvText::SetText(std::string text, std::vector<int> pauses) {
  m_text = std::move(text);
  pauseCntList = std::move(pauses);
  pauseCnt = 0;
  if (const auto rowEnd = m_text.find("<br>"); rowEnd != m_text.npos)
    rowCnt = VisibleLength(std::string_view(m_text).substr(0, rowEnd)) + 2;
}

void AdvText::Play(std::string_view type) {
  if (!tra) return;
  tra->text = m_text;
  m_textLength = type == "Sender" ? Utf16Length(m_text) : VisibleLength(m_text);
  ShowCharacters(0);
  m_speedCnt = 1;  // no wait is longer: the first character comes with the next tick
  complete = nobelAutoFlg = autoWaitFlg = false;
  m_state = state::PLAY_MESSAGE;
}

bool AdvText::Skip() {
  if (!tra) return false;
  if (IsPause()) {
    m_state = state::IDLE;
    return true;
  }
  if (!IsPlay()) return false;
  complete = false;
  const int goal = HasStopAhead() ? pauseCntList[pauseCnt] : pauseCntList.empty() ? m_textLength : m_textCnt;
  // A tap that shows nothing new does not hold the next character back.
  if (goal > m_textCnt) {
    ShowCharacters(goal);
    m_speedCnt = 0;
  }
  return false;
}

void AdvText::InitText() {
  if (!tra) return;
  tra->text = m_text;
  tra->visible = 0;
  rowCnt = -1;
}

void AdvText::ClearText() {
  if (tra) tra->text.clear();
}

void AdvText::ShowCharacters(int count) {
  m_textCnt = count;
  // At the end the label shows all that it has: it may take a stray "<" for a character.
  tra->visible = count > 0 && count >= m_textLength ? INT_MAX : count;
}

void AdvText::OnUpdate() {
  RunAutoMode();
  m_speedCnt += Clock::unscaledDelta;
  m_timeElapsed += Clock::unscaledDelta;
  if (m_timeElapsed < Common::Global::m_fs) return;
  m_timeElapsed = 0;
  Tick();
}

void AdvText::RunAutoMode() {
  if (!menu || !menu->IsAuto || textNum != 1) {
    autoWaitFlg = false;
    return;
  }
  if (!IsPause() && !nobelAutoFlg) return;
  if (complete && !autoWaitFlg && !Panel()->CheckCharacterVoice()) {
    autoWaitFlg = true;
    oldTime = Clock::time;
  }
  if (!autoWaitFlg || Clock::time - oldTime <= waitNum) return;
  complete = nobelAutoFlg = autoWaitFlg = false;
  Panel()->MessageSkip();
}

void AdvText::Tick() {
  if (IsPause()) {
    complete = true;
  } else if (IsPlay()) {
    m_textSpeed = GameSetting::instance().GameSettingValues.TextWaitSpeed();
    Reveal();
  } else if (m_state == state::INIT) {
    m_state = state::IDLE;
  }
}

void AdvText::Reveal() {
  if (m_speedCnt < m_textSpeed || IsStop) return;
  if (m_textCnt >= m_textLength) {
    m_state = textNum == 1 && m_pause ? state::PAUSE : state::IDLE;
    return;
  }
  PassStop();
  m_speedCnt = 0;
  if (m_textSpeed == 0 && !IsStop) {
    m_textCnt = HasStopAhead() ? pauseCntList[pauseCnt] : m_textLength;
    PassStop();
  }
  ShowCharacters(m_textCnt + 1);
  if (m_textCnt != rowCnt) return;
  if (Ref<AdvPanelBase> panel = Panel()) panel->PlayChangeCommand();
}

void AdvText::PassStop() {
  if (!HasStopAhead() || m_textCnt < pauseCntList[pauseCnt]) return;
  ++pauseCnt;
  IsStop = complete = HasStopAhead();  // the last stop only starts the effects
  nobelAutoFlg = true;
  if (Ref<AdvPanelBase> panel = Panel()) panel->AllPlayEffect();
}
}  // namespace AdvEngine
