#pragma once
#include <map>

#include "app/singleton.h"
#include "battle/sim/special/timeline_data.h"

// Plays a timeline on the frame loop and hands each key to spawnEvent. It offers what keys usually do: making objects,
// moving the camera, animating and switching what was made. A scene's player derives from TimelineExecutor<T>.
class TimelineExecutorBase : public Component {
 public:
  FIELDS()
  using Timeline = TimelineUtility::TimelineData;

  // Hears the type of each key that has been performed.
  using KeyCall = Callback<void(int keyType)>;

  // Loads ahead what the keys will need.
  virtual Task PreLoad(Timeline timeline) = 0;

  // Plays from the start, beginning with the next frame. onFin comes once: when a key reports the end, or after the
  // timeline's length. context is handed to every key.
  void Spawn(Timeline timeline, Callback<void()> onFin = {}, Ref<Entity> context = {}, KeyCall key = {});

  // The task that plays from that second on.
  Task SpawnCoroutine(Timeline timeline, Callback<void()> onFin, Ref<Entity> context, float elapsedTime,
                      KeyCall key = {});

  // Removes what was made, sets things up as they are at that second, and plays on from there.
  Task SpawnAtTime(Timeline timeline, Callback<void()> onFin, Ref<Entity> context, float time, KeyCall key = {});

  // Removes what the keys have made, however long it was to stay.
  void RemoveObjects();

  // Pauses the timeline, and the game's time with it.
  void StopAllCorutines();

  // Goes on, at the speed of 1.
  void ResumeAllCorutines();

  // Seconds that have been played.
  float GetCurrentTime() const { return currentTime; }

 protected:
  // Performs a key. Calling isFin before its first wait ends the whole effect. elapsedTime: how long ago the key was
  // due, above 0 only after a seek.
  virtual Task spawnEvent(TimelineUtility::KeyData key, Ref<Entity> context, KeyCall callback, Callback<void()> isFin,
                          float elapsedTime, int version) = 0;

  // Takes the main camera out of whatever holds it, and destroys the holders.
  virtual void cameraReset();

  // Stretches the clip to moveTime seconds; without any, shows its end.
  virtual void setCameraAnimSpeed(Ref<Object> cameraAnimGo, float moveTime, const std::string& animName,
                                  float elapsedTime);

  // Makes an object from a template; ends when it has been destroyed, or at once when it has no destroyTime.
  virtual Task loadPrefab(std::string path, float destroyTime, std::string animName, float elapsedTime, int version,
                          Callback<void(Ref<Object>)> onLoadPrefabFin);

  // Hangs the main camera below an animated object.
  virtual Task playCameraAnimation(std::string path, float moveTime, std::string animName, float elapsedTime,
                                   int version);

  // Plays the first clip whose name contains animName, in any letter case, on all objects of that name.
  virtual void playCharacterAnimation(const std::string& name, const std::string& childPath,
                                      const std::string& animName, float elapsedTime);

  virtual void setGameObjectActive(const std::string& name, bool active);

  // Makes an object known to later keys, by its name without "(Clone)".
  void onCreateNewGo(Ref<Object> object);

  // The main camera's topmost ancestor below rootGo, or the camera itself. None without a camera.
  Ref<Object> cameraRig() const;

  // Puts a switched-off copy into preloadGoDict. None: it was there already, or cannot be loaded.
  TaskOf<Ref<Object>> preloadTemplate(std::string path);

  Ref<Object> rootGo;                                            // of what keys load; Init makes it
  std::map<std::string, std::vector<Ref<Object>>> loadedGoDict;  // by name
  std::map<std::string, Ref<Object>> preloadGoDict;              // by path
  int version = 0;                                               // counts seeks

 private:
  // True: one of its keys has reported the end.
  bool spawn(const TimelineUtility::TimelineKeyFrameData& frame, Ref<Entity> context, KeyCall key, float elapsedTime);

  // A known object for a key of that version. None: it cannot be loaded, or there has been a seek meanwhile.
  TaskOf<Ref<Object>> makeObject(std::string path, int keyVersion);

  void finish(Callback<void()> onFin);
  void forgetDestroyed();

  std::vector<TaskHandle> coroutinesList;
  float currentTime = 0;
};

// The player of a scene: the first one wins.
template <class T>
class TimelineExecutor : public SingletonMonoBehavior<T, TimelineExecutorBase> {};
