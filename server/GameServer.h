#pragma once
#include "base/Countdown.h"
#include "server/Alliances.h"
#include "server/Buildings.h"
#include "server/ChatRooms.h"
#include "server/Docks.h"
#include "server/Events.h"
#include "server/Founding.h"
#include "server/LoginServer.h"
#include "server/Mailroom.h"
#include "server/Missions.h"
#include "server/Newsroom.h"
#include "server/Notebook.h"
#include "server/Rankings.h"
#include "server/Rewards.h"
#include "server/Scans.h"
#include "server/ServerOptions.h"
#include "server/Shop.h"
#include "server/Trade.h"
#include "server/battle/Battles.h"
#include "server/sector/Journeys.h"
#include "server/sector/Raids.h"
#include "server/sector/SectorClock.h"
#include "server/sector/Sectors.h"
#include "service/server/outgoing/ProxyRequests.h"
#include "service/server/outgoing/UniverseRequests.h"

class Door;
class Timer;

// Login server, battle web service and game proxy in one, for the players of one machine. Its parts (Buildings, Docks,
// Trade…) answer the game's requests, each its own kinds.
class GameServer : public Object {
public:
    explicit GameServer(const ServerOptions& options);
    ~GameServer() override;

    void save() { _world.save(); }
    const std::shared_ptr<Door>& door() const { return _proxyDoor; }  // accepts connections to the game proxy

private:
    class Guest;
    void openDoors(int port);
    void writePage(const std::string& path) const;
    void onWebVisitor(const std::shared_ptr<Socket>& socket) { _web->serve(socket); }
    void onPlayer(const std::shared_ptr<Socket>& socket);
    void enter(Account& captain);
    void createCharacter(Account& captain, UniverseCreateCharacterRequest& request);
    void syncTime(Account& captain, TimeSyncRequest& request);
    void everySecond();
    void payIncome();
    // stores the time: at the next login, only later events are reported as news
    void noteLastOnline(Account& captain);

    Rules _rules;  // before the world: a mistake in the tables must not look like a damaged state
    World _world;
    Desk _desk;
    std::shared_ptr<Works> _works;
    Buildings _buildings;
    Docks _docks;
    Mailroom _mailroom;
    Alliances _alliances;
    Shop _shop;
    Trade _trade;
    std::shared_ptr<Missions> _missions;
    Scans _scans;
    Events _events;
    ChatRooms _chatRooms;
    Rankings _rankings;
    Archive _archive;
    Rewards _rewards;
    Newsroom _newsroom;
    Notebook _notebook;
    Founding _founding;
    std::shared_ptr<Battles> _battles;
    std::shared_ptr<Sectors> _sectors;
    std::shared_ptr<Journeys> _journeys;
    std::shared_ptr<Raids> _raids;
    std::shared_ptr<SectorClock> _sectorClock;
    LoginServer _login;

    std::shared_ptr<WebServer> _web;
    std::shared_ptr<Door> _webDoor;
    std::shared_ptr<Door> _proxyDoor;
    std::shared_ptr<Timer> _second;
    Countdown _untilIncome;
    std::map<Guest*, std::shared_ptr<Guest>> _guests;
};
