#pragma once
#include "net/api_manager.h"
#include "scout/scout_data.h"

class ErrorPopupPanel;

// The one road of a draw to the server, from whichever page it starts.
namespace ScoutDraw {
struct Request {
  std::string path;
  APIManager::Params params;
};

Request RequestOf(const ScoutData&, const GachaInfo&, ScoutData::Choice);

// True when the scout has ended: the panel then says so, and the scouts are read anew.
bool RefuseExpired(const ScoutData&, Ref<ErrorPopupPanel>);

// Draws. True: ScoutActInfo holds the prizes.
// A call while another draw is on its way sends nothing.
TaskOf<bool> Send(Shared<ScoutData>, Shared<GachaInfo>, ScoutData::Choice);
}  // namespace ScoutDraw
