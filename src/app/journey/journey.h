#pragma once

#include <atomic>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "app/journey/script.h"
#include "engine/core/log.h"

namespace Korvane {

// A text that plays the game as a player would, one step a line; "#" begins a comment.
//
// At the head
//   player veteran                  # first line: starts afresh as new, starter or veteran (see ./play)
//   offline                         # no server is started
//   seed 7                          # of all dice: 1 unless this or --seed says another
//   window 9:21                     # the screen's shape: 9:16 unless this or --window says another
//
// Getting somewhere
//   home                            # from the title or any screen to a lobby at rest; gives up a battle,
//                                   #   skips stories and the first battle, and calls a new player Luna
//   open ScShop                     # a scene or popup with its sample arguments (samples/); logs in first
//   open PopupSystem question       # another sample of the same
//   battle 10011                    # enters that world at once; logs in first
//   battle 10011 practice           # for nothing, where it has been cleared
//   finish battle                   # by auto battle to its end and out again; prints "battle 10011 cleared"
//   finish battle cleared           # and fails on another outcome; or: lost
//   fight until popup PopupPause    # the same play, until what an "expect" could name is so
//   fight into the next room        # until its fight begins
//   fight for 12.5                  # so many seconds, if the battle lasts so long; for a restart in its middle
//   measure careful                 # plays the run to its end and prints how it went, by hand; or: standing
//                                   #   (the hero hardly moves), auto (with tags)
//   linger 6                        # the same play until a room is cleared, where the hero then stays for so
//                                   #   many seconds
//   outlast boss 60                 # the hero stands unhurt for so many seconds, while the boss grows weak
//   follow until scene ScGacha      # reads stories, does what lessons ask, and fights, until the same is so
//   read every story                # of the three tables, each to its end
//   wander 200                      # so many things that a player can do, by the seed; then home. Fails
//                                   #   where he is stuck, and compares the account on the way
//   stray 200                       # the same, and he stays where it has led him
//   tour 5                          # so many rounds through every scene, with a battle and a login in each
//   login                           # by way of the title to the lobby, with the account as the server has it
//   restart                         # kills the game and starts it again on the same files
//   close                           # the same, but the player closes its window
//   take up the battle              # from the title, and on with the battle that was broken off; home where
//                                   #   there is none
//
// Missions
//   run an errand                   # taps the first "Go" in the open list that asks for a new kind of deed
//   expect errand left              # there is one
//   expect errand Fusion            # the present one is for a mission with that ConditionType
//   expect errand done              # the mission has advanced
//   expect every errand tried       # of all that the tables' missions ask for
//
// Hands
//   tap StartButton                 # an element, see below
//   tap screen                      # its middle
//   doubletap screen                # or with the seconds between the two: doubletap Start 0.2
//   hold Plus 1.5                   # for so many seconds
//   press Plus                      # with the other hand, which stays there until "let go"
//   drag HeroList 0 600             # from its middle, so far to the right and up
//   steer 0 150 1.5                 # the stick of a battle, so far to the right and up, for so many seconds
//   flick                           # the stick, upwards; the hero must dash
//   steer a tag skill               # tags the partner in, who must follow the stick during his skill
//   type "Luna"
//   compose "수"                    # with an input method, which has not settled it yet
//   key back
//   key W 1.5                       # held for so many seconds: W, A, S, D, Space or Shift
//
// Eyes
//   expect scene ScTitle            # "expect no …" for the opposite of each of these six
//   expect popup PopupShop
//   expect text "Hello"             # or any text of which this is a part
//   expect text "120" in Price      # at or below that element
//   expect element Slots/Lock       # is shown
//   expect event battle_start       # analytics or another outside service was told
//   expect device music 0.5         # as it is in effect; also effects, voices, vibration (1 or 0), frames
//   expect voice Aster/Aster_Result # is being spoken
//   expect tune Bgm_Lobby           # is the music, or about to be
//   expect clipboard "1"
//   expect no overlap               # of texts, buttons and figures in the newest popup or else the scene,
//                                   #   at 9:16 and 9:21; and no text is cut short or leaves the screen
//   remember footprint              # living objects, running coroutines and the heap in use
//   expect same footprint 64        # none has grown since; the heap by no more than so many kilobytes
//   read every screen               # scenes and popups with all their tabs, but for battles and stories
//   expect every screen as read     # also after a restart; times may have run on
//   picture lobby.png               # and fails for a mark that its list cuts off
//   picture every tab Shop          # Shop-1.png, Shop-2.png …; prints what overlaps or is cut short
//   try every button ScShop         # opens it and taps all; prints those on which nothing happens
//   disturb every button ScShop     # the same, and as it does what a tap asked for the player is called away, or the
//                                   #   line or the disk fails
//   look                            # prints what can be tapped and read, for whoever writes a journey
//   time frames                     # from now on, by the clock on the wall; then
//   tell frames battle              # prints the longest of them under this name, and the memory of all pictures
//   note stand-ins                  # of all pictures from now on; then
//   make files of stand-ins         # writes them, and all sounds, into the folder "art" beside the pictures
//
// The account, as the client has it
//   expect count Coin 500           # Coin, Moonstone, Onyx, Karma, MemoryShard, OblivionShard, Elixir,
//   remember                        #   Invasion, Level, Exp, Heroes, HeroLevels, Equipment, EquipmentLevels,
//   expect change Coin -100         #   Worn, Power, ClearedWorlds, Stars, NewCosmetics, or an item's id
//   expect change 2001 up           # since "remember"; or: down
//   expect count Coin above 500     # or: below
//   expect cleared 10011            # that world
//   look at the account             # prints the day and the counts
//   watch the run                   # remembers, and times the fights from now on
//   expect result                   # its page shows what the account has gained since, the account's stars
//                                   #   and the time of those fights
//   expect account                  # is the server's, and all else that the client holds is what a new
//                                   #   login would give it (fresh_login.cpp lists what may differ); as at
//                                   #   the end of every journey that is at rest, there also after a visit
//                                   #   to the lobby. After a lost reply or a change on the server it first
//                                   #   ends all trouble and logs in anew
//   expect difference "Coin: 5"     # that comparison finds one, of which this is a part
//
// Heroes
//   remember stats                  # as the hero screen shows them
//   expect same stats               # of the main hero, in a battle
//   remember the run                # where it is, its relics, soul and penalties; outlasts a restart
//   expect the run as remembered    # nothing of it is gone
//   expect relic Saucer             # the run has it
//   relic Saucer                    # the party of a running battle gains it, by its HeroSkillId, unless
//                                   #   it has it already at its highest level
//   penalty TagLock                 # it suffers the first one of that type, in this room and the next
//   spar                            # each hero makes a charge attack and is tagged in for his tag skill;
//                                   #   nobody on the field can die until "finish sparring"
//   spar pictures                   # and takes tag-NAME.png of each tag skill
//   film tag skills                 # that are begun from now on, for sandbox/film-tag-skills
//   fall                            # the hero in play loses all hit points
//   fall behind                     # so does the partner who waits
//   expect Doran in play            # alive, and steered by the player
//   charge until Doran              # charge attacks, until a relic has tagged that hero in
//   remember model                  # which way the 3D model faces; then: expect model turned
//   expect 2 heroes on the field    # no more and no fewer
//
// Mishaps of a battle
//   run out of time                 # in a room that has a limit
//   force tags                      # one, and more while it lasts: the heroes change places once
//   tag at the door                 # of a cleared room: the partner goes on while he is still shielded
//   try a blind door                # with no room behind it
//   master soul skills              # of an invasion, so that none is left to offer
//   return to the tower             # after this run; unvisited, its screen has to ask the server as it loads
//   watch boss enter                # fights until one does; nothing may strike him meanwhile
//   fall with the last enemy        # fights until the run's last enemy dies, and the hero with him
//   pause with the last enemy       # fights until he dies, and pauses in that very moment
//   level up with the last enemy    # the same, and an invasion offers a skill in that moment
//   fall 0.3 after the last enemy   # fights until the run is won; then the hero dies, so many seconds later
//   fall beside a portal            # fights until one to the next map opens, and dies there
//
// Circumstances
//   wait 1.5
//   be away 1.5                     # the game lies in the background for so many hours
//   sleep until the next day        # the same until a minute past the daily reset; or: the next week,
//                                   #   the next month, the end of Bingo, or of another EventType
//   wait until the next day         # with the game open; or as above. "restart" may follow either
//   sleep over every screen         # a night with each popup or scene that a tap in the lobby opens: in the
//                                   #   morning the lobby must come once, with the day's check-in
//   settle                          # until nothing loads or blocks, and half a second for what still moves
//   language Kor                    # of what is shown from now on: Eng, Jpn or Kor
//   adverts Closed                  # how they end from now on: Rewarded, Closed or Failed
//   internet lost                   # as the device tells it; or: back
//   internet watched                # from now on by the game itself, as without a journey
//   disk full                       # no file can be written; or: free
//   lose content 7                  # rows and cells of the tables, files, and parts of layouts, here and there by that
//                                   #   seed; where the game goes on after "allow", each missing thing has cost only itself
//   payments fail                   # or: succeed
//   linking succeeds                # or: fails
//   allow "part of the line"        # such a fault is expected from here on
//   drop row 101                    # the shown lists of missions or mail take out the row with that id
//
// The sandbox's server
//   server give Coin 500            # a currency, a ticket or an item's id; best before the first "home"
//   server set Elixir 0             # the same, or any field of its Account: set Heroes.0.Level 1
//   server quietly set Coin 5       # a change for which the comparison of accounts makes no allowance
//   server give hero 100111 2       # or: equipment, rewards (a set of the reward table)
//   server fill equipment           # or: heroes; no slot stays free
//   server team 1001 1002           # every team: the heroes of these groups, at their best and armed
//   server team 5000                # Aster and Doran, trained and armed to that battle power
//   server clear 10023              # with the worlds before it; or: all
//   server mail 3
//   server mail others              # notices and a purchase
//   server rivals 30                # other players with scores in the tower
//   server set LoadedDice 3;6       # the next faces, bonus cells or symbols of the mini-games
//   server set LoadedRelic TwinShot # the next relic room or dog offers it
//   server use up                   # what comes back with the next day, week or month: nothing is left
//   server note Battle 5            # for the missions with that ConditionType
//   server pass 24h                 # on its clock and the client's copy of it; also 90s, 5m, 7d
//   server fail World/ClearRoom     # the next such call or file is lost before the server has acted;
//                                   #   with "after" at the end, afterwards
//   server refuse World/ClearRoom SYSTEM_ERROR
//   server flaky 0.05               # this share of all calls is lost, one way or the other
//   server Delay 800                # so many milliseconds of the game's time before each reply
//   server Maintenance true         # or another of its Troubles: BreakOff true, HttpStatus 503,
//                                   #   Silent true (nothing is answered)
//   server well                     # ends all trouble
//
// Blocks, each closed by a line "end"
//   if element Claim                # whatever "expect" can say, asked once the screen has settled; or: unless
//   otherwise                       #   may stand between the two
//   until cleared 10013 at most 5   # or: while; fails after so many rounds, or after 30
//   repeat 3
//   to visit PLACE                  # a habit, anywhere in the text: the line "visit Store" plays it, with
//                                   #   Store for each PLACE
//
// An element is named by its object's name in any case, by its whole text, or by the class of one of its
// components; the newest popup is asked first. A name may end in "*". "Shop/Buy" is a Buy anywhere below a
// Shop, and "ItemIconView[3]" the third as one reads, row by row: "List/Row*[2]/Claim". "Ready/.." is what
// holds a Ready. What has to be scrolled to is brought into view.
//
// Hands wait until input is free and their element stands still and uncovered, and expectations until they
// hold: for 10 seconds of game time, or what "within 30" at the end of the line says.
//
// A journey ends at a step that doesn't come true, and takes the picture failure.png. It also fails, at its
// end, for each fault on its way: an error in the log, which includes an exception that ended a task and a
// popup that can't be made, a raw text key or an unfilled {0} in a picture, and a breach of what holds all through
// every journey: the folder "laws" lists it.
class Journey {
 public:
  // Pictures go to `pictureFolder`. Throws std::invalid_argument, which names the line.
  explicit Journey(std::string_view text, std::string pictureFolder = ".");

  // Before the game starts: plays the settings before that line, and those that stand first from there on.
  void Prepare(int firstLine = 1);
  // What Prepare has left. Throws std::runtime_error, which says what went wrong and what was on the screen.
  Task<> PlayAsync(int firstLine = 1);
  // The line being played, also for another thread.
  int Line() const { return _line; }

  // ── For steps ──
  const std::string& PictureFolder() const { return _pictureFolder; }
  void NoteFault(std::string_view fault);
  // One that doesn't come is named at the end, unless chance decides.
  void Allow(std::string part, bool isByChance = false);
  // Throws std::runtime_error where there were any.
  void CheckFaults() const;

  // The game goes on when the player leaves it.
  bool isQuitIgnored = false;
  // Once set, no more steps are played: the program is killed or closed, starts again and goes on at this line.
  int restartLine = 0;
  bool isClosed = false;
  // What a headless journey's clocks show beyond the time of its frames.
  inline static double SleptSeconds = 0;

 private:
  struct Fault {
    int line;  // where it first came
    std::string text;
    int count = 1;
  };
  Task<> PlayStepsAsync(int firstLine);
  Task<> PlayAllAsync(std::span<const Passage> passages);
  Task<> PlayPassageAsync(const Passage* passage);
  // The condition of a choice or a loop, once the screen has settled.
  Task<bool> IsMetAsync(const Passage* passage);
  Task<> PlayStepAsync(Step step, const StepForm* form);
  std::string DescribeFaults() const;

  std::vector<Passage> _passages;
  size_t _prepared = 0;              // passages that Prepare has dealt with
  std::vector<const Step*> _habits;  // the lines that named those being played, the outermost first
  std::string _pictureFolder;
  std::atomic<int> _line = 0;
  std::map<std::string, bool> _allowed;  // and whether it was needed
  std::vector<Fault> _faults;
  LogListener _errors;
};

}  // namespace Korvane
