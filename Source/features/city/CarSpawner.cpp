#include "features/city/CarSpawner.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

using TrafficVehicle = CarSpawner::Vehicle;
void TrafficVehicle::Describe(DescriptionOf<TrafficVehicle>& type) {
    type.Constructor<>();
    type.Field("template", &TrafficVehicle::Template);
    type.Field("weight", &TrafficVehicle::weight);
}
QZ_COMPONENT(CarSpawner, Component, _vehicleTemplates, _vehicleDistance, _vehicleSpeed, _spawnDelayMin, _spawnDelayMax,
             _preSpawnCount, _preSpawnDistanceRandom)

// Picks a random kind of vehicle by weight, but never the same kind twice in a row unless it is the only one.
size_t CarSpawner::NextKind() {
    float sum = 0;
    for (const Vehicle& each : _vehicleTemplates) sum += each.weight;
    float drawn = Random(0, sum);
    size_t kind = 0;
    while (kind + 1 < _vehicleTemplates.size() && _vehicleTemplates[kind].weight < drawn)
        drawn -= _vehicleTemplates[kind++].weight;
    if (kind == _lastKind) kind = (kind + 1) % _vehicleTemplates.size();
    return _lastKind = kind;
}

SceneObject& CarSpawner::AddVehicle(float at) {
    const size_t kind = NextKind();
    const auto parked = std::ranges::find(_parked, kind, &SpawnedVehicle::kind);
    if (parked == _parked.end()) {
        _vehicles.push_back({_vehicleTemplates[kind].Template->Instantiate(&Owner()).Get(), kind});
    } else {
        _vehicles.push_back(*parked);
        _parked.erase(parked);
    }
    SceneObject& vehicle = *_vehicles.back().object;
    vehicle.Place.position.x = at;
    vehicle.SetActive(true);
    return vehicle;
}

void CarSpawner::Start() {
    std::erase_if(_vehicleTemplates, [](const Vehicle& each) { return !each.Template; });
    for (int32_t i = 0; i < _preSpawnCount && !_vehicleTemplates.empty(); ++i)
        AddVehicle(_vehicleDistance * static_cast<float>(i) / static_cast<float>(_preSpawnCount) +
                   Random(-_preSpawnDistanceRandom, _preSpawnDistanceRandom));
    _secondsUntilNext = Random(_spawnDelayMin, _spawnDelayMax);
}

void CarSpawner::Update() {
    const float seconds = GetWorld().FrameSeconds();
    _secondsUntilNext -= seconds;
    if (_secondsUntilNext <= 0 && _vehicles.size() < MAX_VEHICLES && !_vehicleTemplates.empty()) {
        AddVehicle(0);
        _secondsUntilNext = Random(_spawnDelayMin, _spawnDelayMax);
    }
    std::erase_if(_vehicles, [&](const SpawnedVehicle& vehicle) {
        float& at = vehicle.object->Place.position.x;
        at += _vehicleSpeed * seconds;
        if (at < _vehicleDistance) return false;
        vehicle.object->SetActive(false);
        _parked.push_back(vehicle);
        return true;
    });
}

} // namespace Brackwen::Client
