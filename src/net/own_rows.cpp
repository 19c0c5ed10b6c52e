#include "net/own_rows.h"

#include "net/models.h"
#include "net/records/player.h"

DB::Model::User* OwnUser() { return TableManager<DB::Model::User>::Get(APIManager::userId()); }

DB::UserProfile* OwnProfile() { return TableManager<DB::UserProfile>::Get(APIManager::userId()); }
