#pragma once

namespace server {

class Server;

// What the server answers, by feature; each is in the file of its name.
void answerLogin(Server& server);
void answerPlayer(Server& server);
void answerHeroes(Server& server);
void answerBag(Server& server);
void answerCampaign(Server& server);
void answerQuests(Server& server);
void answerActivities(Server& server);
void answerMail(Server& server);
void answerPets(Server& server);
void answerShop(Server& server);
void answerLottery(Server& server);
void answerGoddesses(Server& server);
void answerArena(Server& server);
void answerHell(Server& server);
void answerWorldBoss(Server& server);
void answerCamp(Server& server);
void answerRecharge(Server& server);
void answerMoon(Server& server);
void answerTower(Server& server);

} // namespace server
