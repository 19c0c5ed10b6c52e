/*
 * Fills the data store with one fixed set of cards, heroes and road squares, so that card and deck
 * rules can be tested on known numbers. The constructor logs in first and then merges the tables,
 * and a test adds its own rows later through the same merge. That merge is a task of the loop, so
 * it is stepped to its end before control returns. Store, login and managers are shared program
 * state, not members of the fixture.
 */
#pragma once
// A small world of cards without a server: the player is number 7.
#include "cards/card_data_manager.h"
#include "net/api_manager.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "support/folder_test.h"

class CardWorld : public FolderTest {
 protected:
  CardWorld() {
    LogInAs("7");
    // Cards 1001 and 1007 have the same hero, 201, which gives the tests a duplicate hero. User
    // card 80 belongs to player 8 and must stay out of player 7's sums: hero 201 has 150 + 5 = 155
    // trust, without the 99.
    Store(R"({
      "card_level": [{"id":1,"lv":1,"exp":30}, {"id":2,"lv":2,"exp":70}, {"id":3,"lv":3,"exp":120}],
      "unit": [{"id":201,"team_id":2,"line_id":1,"yomi_l":"カナイ","super_skill_id":"[12]"},
               {"id":202,"team_id":2,"line_id":2,"yomi_l":"あまの","super_skill_id":"12,99"},
               {"id":203,"team_id":2,"line_id":3,"yomi_l":"さとう"},
               {"id":301,"team_id":3,"line_id":1,"yomi_l":"かない"},
               {"id":302,"team_id":3,"line_id":1,"yomi_l":"わだ"},
               {"id":303,"team_id":3,"line_id":1,"yomi_l":"んだ"}],
      "super_skill": [{"id":12,"name":"Pair","target_count":9}, {"id":13,"name":"Cards","target_count":2}],
      "unit_info": [{"id":202,"suit_id":"2022001"}, {"id":203,"suit_id":"2031001"}],
      "dress": [{"id":2022001,"hero_id":202,"type":2}, {"id":2031001,"hero_id":203,"type":1}],
      "card": [
        {"id":1001,"unit_id":201,"rarity":4,"elem":2,"e_type":"[1,1,1]","max_level":3,"limit_count":0,"max_trust":100,
         "HP":1000,"max_HP":2000,"ATK":200,"max_ATK":300,"DEF":100,"max_DEF":150,"CRI":5,"AGL":50},
        {"id":1002,"unit_id":202,"rarity":1,"elem":3,"max_level":3,"HP":100,"max_HP":100},
        {"id":1003,"unit_id":203,"rarity":1,"elem":4,"max_level":3,"HP":100,"max_HP":100,"super_skill_id":"[13]"},
        {"id":1004,"unit_id":301,"rarity":2,"elem":2,"max_level":3,"HP":90,"max_HP":90,"super_skill_id":"[13]"},
        {"id":1005,"unit_id":302,"rarity":2,"elem":2,"max_level":3,"HP":80,"max_HP":80},
        {"id":1006,"unit_id":303,"rarity":2,"elem":1,"max_level":3,"HP":70,"max_HP":70},
        {"id":1007,"unit_id":201,"rarity":1,"elem":2,"max_level":3,"HP":60,"max_HP":60}],
      "card_evolution": [{"id":1,"card_id":1001,"HP":300,"ATK":30,"DEF":20,"max_trust":250}],
      "hero_road": [
        {"id":100101,"card_id":1001,"square_type":4},
        {"id":100102,"card_id":1001,"square_type":1,"reward_value":"{\"hp\":30}","consume_gem":"[[10,2]]","consume_dia":1},
        {"id":100103,"card_id":1001,"square_type":1,"reward_value":"{\"hp\":20}","consume_gem":"[[11,1],[10,3]]","consume_dia":2},
        {"id":100104,"card_id":1001,"square_type":2,"reward_value":"{\"atk\":5}","card_level":2,"consume_dia":4},
        {"id":100105,"card_id":1001,"square_type":6,"card_level":3,"limit_over_count":1}],
      "user_card": [{"id":1,"user_id":7,"card_id":1001,"trust":150}, {"id":2,"user_id":7,"card_id":1002},
                    {"id":3,"user_id":7,"card_id":1003}, {"id":4,"user_id":7,"card_id":1004},
                    {"id":5,"user_id":7,"card_id":1005}, {"id":6,"user_id":7,"card_id":1006},
                    {"id":7,"user_id":7,"card_id":1007,"trust":5},
                    {"id":80,"user_id":8,"card_id":1001,"trust":99}]})");
  }

  // The new id is written before the reset, so that whoever asks next finds the new player.
  static void LogInAs(const std::string& player) {
    Prefs().Set("user_id", player);
    APIManager::ResetUserId();
  }

  // As a reply brings them.
  static void Store(const std::string& tables) {
    // The handle keeps the task in view while frames of a sixtieth of a second drive it.
    const TaskHandle merge = DBManager::Instance().StartTask(DBManager::SetList(tables, false));
    while (merge.Running()) Loop::Step(1 / 60.0);
  }

  // The ids are comma-separated, as in "100101,100102". Row 1 is written on every call, so pass
  // the whole list and not just the new squares.
  static void OpenSquares(const std::string& ids) {
    Store(R"({"user_hero_road":[{"id":1,"user_id":7,"user_card_id":1,"hero_road_id_csv":")" + ids + "\"}]}");
  }

  static CardDataManager& Cards() { return CardDataManager::instance(); }

  // The player's SSR card, the one with a road.
  static DB::UserCard& Star() { return *Cards().GetUserCard(1); }
};
