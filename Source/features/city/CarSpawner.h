#pragma once
// A traffic lane. Vehicles appear at the component's object, drive along the object's x axis, and disappear at the end.
//
//     {"type": "CarSpawner", "_vehicleTemplates": [{"template": "Map/Taxi", "weight": 2}, {"template": "Map/Bus"}],
//      "_vehicleDistance": 2400, "_vehicleSpeed": 120}
#include "screens/EngineNames.h"

#include <random>

namespace Brackwen::Client {

class CarSpawner final : public Component {
public:
    struct Vehicle {
        static void Describe(DescriptionOf<Vehicle>& type);
        Ref<SceneObject> Template;
        float weight = 1; // how often the vehicle appears, relative to the others
    };
    static constexpr size_t MAX_VEHICLES = 55;
    static void Describe(DescriptionOf<CarSpawner>& type);

    std::vector<Vehicle> _vehicleTemplates;
    float _vehicleDistance = 10, _vehicleSpeed = 8;     // length of the lane, and speed in units per second
    float _spawnDelayMin = 1.2f, _spawnDelayMax = 3.6f; // seconds
    int32_t _preSpawnCount = 30;                        // initial number of vehicles, spread along the lane
    float _preSpawnDistanceRandom = 8;

    void Start() override;
    void Update() override;

private:
    struct SpawnedVehicle {
        Handle<SceneObject> object;
        size_t kind; // index in _vehicleTemplates
    };
    float Random(float min, float max) { return std::uniform_real_distribution<float>(min, max)(_random); }
    size_t NextKind();
    SceneObject& AddVehicle(float at);

    std::vector<SpawnedVehicle> _vehicles, _parked;
    size_t _lastKind = SIZE_MAX;
    float _secondsUntilNext = 0;
    std::minstd_rand _random{1};
};

} // namespace Brackwen::Client
