// Everything that Bullet does for the classes in this folder.

#include "engine/bodies/BodyWorld.h"

#include "engine/bodies/BoxCollider.h"
#include "engine/bodies/CapsuleCollider.h"
#include "engine/bodies/ConeJoint.h"
#include "engine/bodies/CylinderCollider.h"
#include "engine/bodies/HeightCollider.h"
#include "engine/bodies/HingeJoint.h"
#include "engine/bodies/SphereCollider.h"
#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

#include <algorithm>

#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <btBulletDynamicsCommon.h>

namespace Engine {

// Ties the components that describe bodies, colliders and joints to one Bullet world. When
// components become active or inactive, they only enter themselves in the simulation's lists or
// take their solids out; the next step groups colliders with their bodies, makes the missing
// solids and ties them with constraints. Each step first takes over what others changed on the
// objects, then simulates in parts, and writes places and velocities back. The contacts it gathers
// are compared with those of the step before, and the bodies hear of the differences last, when
// the simulation's own work is done.
ENGINE_TYPE(RigidBody, BoxCollider, SphereCollider, CapsuleCollider, CylinderCollider, HeightCollider,
            HingeJoint, ConeJoint)

namespace {

// A step is computed in parts, so that chains of joints do not stretch. The faster a body flies, the more
// parts there are: in each it moves by less than half its thickness, and so does not pass through the ground.
constexpr int minParts = 4;
// Bounds the work of one step. A body for which the formula in Simulate asks for more parts moves
// by more than half its thickness in each.
constexpr int maxParts = 20;

btVector3 ToBullet(const Vector3& vector) {
    return {vector.x, vector.y, vector.z};
}

// Bullet takes w last while Quaternion takes it first, so the order changes here and changes back
// in FromBullet.
btQuaternion ToBullet(const Quaternion& rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

Vector3 FromBullet(const btVector3& vector) {
    return {vector.x(), vector.y(), vector.z()};
}

Quaternion FromBullet(const btQuaternion& rotation) {
    return {rotation.w(), rotation.x(), rotation.y(), rotation.z()};
}

/// Edges of the box around a shape.
btVector3 SizeOf(const btCollisionShape& shape) {
    btVector3 low, high;
    shape.getAabb(btTransform::getIdentity(), low, high);
    return high - low;
}

// Counts the parents, so an object without one has depth 0. Regroup sorts by this number.
int Depth(const SceneObject& object) {
    int depth = 0;
    for (const SceneObject* above = object.parent(); above; above = above->parent()) ++depth;
    return depth;
}

// Begins at the object itself and passes over inactive bodies, so that a collider whose own body
// is inactive becomes part of the next active one above, if there is one.
RigidBody* FindBody(const SceneObject* object) {
    for (; object; object = object->parent())
        if (RigidBody* body = object->Find<RigidBody>(); body && body->isActive()) return body;
    return nullptr;
}

}  // namespace

// --- Shapes and joints

struct Collider::Shape {
    std::vector<float> heights;  ///< the library keeps their address
    std::unique_ptr<btCollisionShape> shape;
};

// Bullet wants half the edges, and none below zero, though a mirrored object has a negative scale:
// a size of 2 on each axis with the scale (1, -3, 1) gives (1, 3, 1).
std::unique_ptr<Collider::Shape> BoxCollider::MakeShape(const Vector3& scale, bool) const {
    return std::make_unique<Shape>(
        Shape{{}, std::make_unique<btBoxShape>(ToBullet(glm::abs(size * scale) / 2.0f))});
}

// A ball cannot be stretched, so the largest scale counts for all axes and the ball reaches at
// least as far as the scaled one would.
std::unique_ptr<Collider::Shape> SphereCollider::MakeShape(const Vector3& scale, bool) const {
    const Vector3 sizes = glm::abs(scale);
    return std::make_unique<Shape>(
        Shape{{}, std::make_unique<btSphereShape>(radius * std::max({sizes.x, sizes.y, sizes.z}))});
}

// Bullet counts a capsule's length between the middles of its round ends, so both radii come off:
// radius 0.5 and length 2 leave 1. Where the radii take up the whole length, 0 remains and the
// shape is a ball.
std::unique_ptr<Collider::Shape> CapsuleCollider::MakeShape(const Vector3& scale, bool) const {
    const Vector3 sizes = glm::abs(scale);
    const float width = radius * std::max(sizes.x, sizes.z);
    return std::make_unique<Shape>(
        Shape{{}, std::make_unique<btCapsuleShape>(width, std::max(0.0f, length * sizes.y - 2 * width))});
}

// The x and y scales share the larger value, since the cross-section has to stay round. Bullet
// takes half the width.
std::unique_ptr<Collider::Shape> CylinderCollider::MakeShape(const Vector3& scale, bool) const {
    const Vector3 sizes = glm::abs(scale);
    const float size = radius * std::max(sizes.x, sizes.y);
    return std::make_unique<Shape>(
        Shape{{}, std::make_unique<btCylinderShapeZ>(btVector3(size, size, width / 2 * sizes.z))});
}

// Without heights it gives an empty shape, so that the collider can be active before SetHeights is
// called. Otherwise the shape gets its own copy of the heights, and the pointer is taken only once
// that copy is in its final place. The number of rows follows from the columns: 12 heights in 4
// columns make 3 rows.
std::unique_ptr<Collider::Shape> HeightCollider::MakeShape(const Vector3& scale, bool) const {
    if (heights.empty()) return std::make_unique<Shape>(Shape{{}, std::make_unique<btEmptyShape>()});
    auto result = std::make_unique<Shape>(Shape{heights, {}});
    const auto [lowest, highest] = std::ranges::minmax(heights);
    // A range that is equal on both sides keeps height 0 at the collider's centre. Heights from -1
    // to 3 give a range from -3 to 3; with their own range, whose middle is 1, the ground would
    // lie 1 too low.
    const float reach = std::max(std::abs(lowest), std::abs(highest));  // the library puts their middle at 0
    result->shape = std::make_unique<btHeightfieldTerrainShape>(
        static_cast<int>(columns), static_cast<int>(heights.size() / columns), result->heights.data(), -reach,
        reach, 1, false);
    // Bullet's net has meshes of one unit, so the spacing goes into the scale of x and z, while
    // heights follow the object's y scale alone.
    result->shape->setLocalScaling(ToBullet(Vector3(spacing.x, 1, spacing.y) * scale));
    result->shape->setMargin(0.001f);  // what lies on the ground is not seen to float above it
    return result;
}

// Wraps the constraint so that Joint.h needs no Bullet header.
struct Joint::Constraint {
    std::unique_ptr<btTypedConstraint> constraint;
};

/// Both bodies, and the joint's place and rest on each.
struct Joint::Frames {
    btRigidBody& own;
    btRigidBody& other;
    btTransform onOwn;
    btTransform onOther;
};

// Both frames get the same turn, so the pose in which the joint was created remains angle 0, from
// which the limits count.
std::unique_ptr<Joint::Constraint> HingeJoint::MakeConstraint(const Frames& frames) const {
    const btTransform turn(ToBullet(LookRotation(axis)));  // the library turns about z
    auto hinge = std::make_unique<btHingeConstraint>(frames.own, frames.other, frames.onOwn * turn,
                                                     frames.onOther * turn);
    hinge->setLimit(glm::radians(minAngle), glm::radians(maxAngle));
    return std::make_unique<Constraint>(Constraint{std::move(hinge)});
}

// A quarter turn about z brings x onto y, so what Bullet takes for the twist axis is the object's
// y axis. The same swing for both directions makes the cone round.
std::unique_ptr<Joint::Constraint> ConeJoint::MakeConstraint(const Frames& frames) const {
    const btTransform turn(ToBullet(AngleAxis(90, {0, 0, 1})));  // the library twists about x
    auto cone = std::make_unique<btConeTwistConstraint>(frames.own, frames.other, frames.onOwn * turn,
                                                        frames.onOther * turn);
    cone->setLimit(glm::radians(swing), glm::radians(swing), glm::radians(twist));
    return std::make_unique<Constraint>(Constraint{std::move(cone)});
}

// --- The simulation

struct BodyWorld::Simulation {
    /// A body or a fixed collider as the library knows it.
    struct Solid {
        Solid(Component& itsOwner, RigidBody* itsBody, std::vector<Collider*> itsColliders)
            : owner(itsOwner), body(itsBody), colliders(std::move(itsColliders)) {
            // The shapes come first, because they determine the centre of mass and the thickness
            // that MakeBody and PlaceAt work with.
            MakeBody(JoinShapes());
        }

        Component& owner;
        RigidBody* const body;  ///< none for a fixed collider
        const std::vector<Collider*> colliders;
        std::vector<std::unique_ptr<Collider::Shape>> shapes;
        btCompoundShape compound;
        btVector3 centre{0, 0, 0};  ///< of mass, on the object's axes in metres
        float thickness = 0;
        std::unique_ptr<btRigidBody> solid;
        // Below 0 while the solid is not yet in the world; UpdateLayer then adds it without
        // removing it first.
        int layer = -1;
        uint32_t layersHit = 0;

        // What the object and its body looked like after the last step. What differs now was set by others.
        glm::mat4 matrix{0};
        Vector3 velocity{0};
        Vector3 angularVelocity{0};

        // Kept for contacts, since the solver has already changed the velocities by the time they
        // are collected.
        Vector3 velocityBefore{0};  ///< before the current step

        /// Makes one shape of those of all colliders, around their common centre.
        btCollisionShape& JoinShapes();
        void MakeBody(btCollisionShape& shape);

        bool isMoving() const { return body && !body->isKinematic; }
        void PlaceAt(const Vector3& position, const Quaternion& rotation);
        /// Takes over what others set since the last step; false when they set nothing.
        bool TakeFromObject();
        void GiveToObject();
    };

    // Lives as long as its joint is active, while the constraint comes and goes with the two
    // solids.
    struct Tie {
        Joint* joint;
        std::unique_ptr<Joint::Constraint> constraint;  ///< none while one of the bodies is inactive
    };

    // The order of the two follows the numbers of their solids, so a pair has the same order in
    // every step in which both solids persist, and isBetween need not try it the other way round.
    struct Contact {
        Ref<Component> first;  ///< a body or a fixed collider
        Ref<Component> second;
        std::vector<Vector3> points;
        Vector3 relativeVelocity;  ///< of the second, seen from the first

        bool isBetween(const Component* one, const Component* other) const {
            return first == one && second == other;
        }
    };

    explicit Simulation(const BodyWorld& owner) : settings(owner) {
        world.getSolverInfo().m_splitImpulsePenetrationThreshold = 0;  // pushing things apart adds no speed
        world.setForceUpdateAllAabbs(false);                           // only of what moves
    }
    // Members die in reverse order, the solids before the world. The world holds plain pointers to
    // bodies and constraints, so they have to leave it first.
    ~Simulation() {
        Discard([](const Solid&) { return true; });
    }

    void Regroup();
    Solid* Find(const Component* owner) const;
    void Tighten();
    void Loosen(Tie& tie);
    /// Takes solids out of the world, with their joints.
    void Discard(const std::function<bool(const Solid&)>& isMeant);
    void Discard(const Component& component);

    void Step();
    void UpdateLayer(Solid& solid);
    void Simulate();
    void CollectContacts();
    struct Call;
    static void AddCalls(std::vector<Call>& calls, const Contact& contact, bool isEnd);
    void Report(const std::vector<Contact>& before) const;

    const BodyWorld& settings;
    // The order of these five matters: the world is built from the four above it and has to be
    // destroyed before them.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};

    std::vector<RigidBody*> bodies;  ///< the active ones, in the order in which they became active
    std::vector<Collider*> colliders;
    std::vector<Tie> ties;
    std::vector<std::unique_ptr<Solid>> solids;  ///< objects before those below them
    std::vector<Contact> contacts;               ///< of the last step
    // Goes up with each solid and is not reset, so no two living solids share a number.
    int solidsMade = 0;
    bool hasChanged = false;  ///< something became active or inactive since the last step
};

// Places are relative to the owner's position and rotation but not its scale, which is already in
// the shapes. Fills centre along the way, for which reason it must run only once for each solid.
btCollisionShape& BodyWorld::Simulation::Solid::JoinShapes() {
    const Transform& transform = owner.object().transform;
    const btTransform place(ToBullet(transform.rotation()), ToBullet(transform.position()));
    std::vector<btTransform> places;
    float volume = 0;
    for (const Collider* collider : colliders) {
        const Transform& on = collider->object().transform;
        shapes.push_back(collider->MakeShape(on.scale(), isMoving()));
        places.push_back(place.inverse() *
                         btTransform(ToBullet(on.rotation()), ToBullet(on.ToWorld(collider->centre))));
        const btVector3 size = SizeOf(*shapes.back()->shape);
        // The box around a shape stands in for its mass. The lower bound gives even a flat shape
        // some weight, so the sum is above 0 whenever there is a collider. Volumes of 1 at y = 0
        // and 3 at y = 2 put the centre at 6 / 4 = 1.5.
        const float partVolume = std::max(size.x() * size.y() * size.z(), 1e-6f);
        centre += places.back().getOrigin() * partVolume;
        volume += partVolume;
    }
    if (volume > 0) centre /= volume;
    // A single shape on the owner's own object has no turn of its own, and its offset is the
    // centre itself, so it needs no compound around it. On an object below, it may be turned and
    // goes the long way.
    if (places.size() == 1 && &colliders.front()->object() == &owner.object()) return *shapes.front()->shape;
    for (size_t i = 0; i < places.size(); ++i) {
        // Bullet takes a body's origin for its centre of mass, so the parts move until the common
        // centre lies there.
        places[i].getOrigin() -= centre;
        compound.addChildShape(places[i], shapes[i]->shape.get());
    }
    return compound;
}

// Starts from mass 0, which makes a solid that forces do not move; only bodies that are not
// kinematic get their mass.
void BodyWorld::Simulation::Solid::MakeBody(btCollisionShape& shape) {
    btRigidBody::btRigidBodyConstructionInfo info(0, nullptr, &shape);
    // The 1 of a fixed collider leaves the body's own value as it is: 0.4 on the ground gives 0.4,
    // while two bodies with 0.5 each give 0.25.
    info.m_friction = body ? body->friction : 1;  // the library multiplies the values of the two that touch
    info.m_restitution = body ? body->bounciness : 1;
    if (isMoving()) {
        info.m_mass = body->mass;
        info.m_linearDamping = body->damping;
        info.m_angularDamping = body->angularDamping;
        // Without colliders there is no extent to measure. The inertia stays 0, which Bullet takes
        // as resistance to any torque, and the thickness of 0 keeps the body from asking for more
        // parts.
        if (!colliders.empty()) {
            shape.calculateLocalInertia(info.m_mass, info.m_localInertia);
            const btVector3 size = SizeOf(shape);
            thickness = size[size.minAxis()];
        }
    }
    solid = std::make_unique<btRigidBody>(info);
    // CollectContacts finds its way from Bullet's object back to the solid through this pointer,
    // so the Solid must not change its address; the list therefore holds it by unique_ptr.
    solid->setUserPointer(this);
    solid->setSleepingThresholds(0.2f, 0.6f);  // m/s, radians per second
    if (body && body->isKinematic) {
        // Replaces the static flag that mass 0 has set. Such a body must also stay awake, since
        // Bullet works out the speed of kinematic bodies only while they are not asleep.
        solid->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
        solid->setActivationState(DISABLE_DEACTIVATION);
    }
}

// Takes the object's place and puts the solid's origin at the centre of mass; GiveToObject does
// the reverse. With the centre at (0, 1, 0), an unturned object at (0, 0, 5) has its solid at (0,
// 1, 5).
void BodyWorld::Simulation::Solid::PlaceAt(const Vector3& position, const Quaternion& rotation) {
    const btQuaternion turn = ToBullet(rotation);
    solid->setWorldTransform(btTransform(turn, ToBullet(position) + quatRotate(turn, centre)));
}

bool BodyWorld::Simulation::Solid::TakeFromObject() {
    bool hasNews = false;
    const Transform& transform = owner.object().transform;
    // The remembered matrix starts as all zeros, which no placed object has, so a new solid is
    // placed in its first step.
    if (transform.matrix() != matrix) {
        PlaceAt(transform.position(), transform.rotation());
        // Bullet derives a kinematic body's speed from the distance to this transform. Setting it
        // too makes the change a jump and not a very fast movement that would fling others away.
        solid->setInterpolationWorldTransform(solid->getWorldTransform());
        hasNews = true;
    }
    if (!body) return hasNews;
    // The velocity given to MoveTo holds for that one move; without a new one the body stands
    // still and contacts must not report the old speed.
    if (body->isKinematic && !body->nextMove) body->velocity = Vector3(0);
    if (isMoving() && (body->velocity != velocity || body->angularVelocity != angularVelocity)) {
        solid->setLinearVelocity(ToBullet(body->velocity));
        solid->setAngularVelocity(ToBullet(body->angularVelocity));
        hasNews = true;
    }
    velocityBefore = body->velocity;
    return hasNews;
}

// Leaves alone fixed colliders and kinematic bodies without a move, whose places are for others to
// set. The velocities are also remembered, so that TakeFromObject can tell a later change from the
// simulation's own result.
void BodyWorld::Simulation::Solid::GiveToObject() {
    if (!body || (body->isKinematic && !body->nextMove)) return;
    const btTransform& place = solid->getWorldTransform();
    Transform& transform = owner.object().transform;
    transform.SetRotation(FromBullet(place.getRotation()));
    transform.SetPosition(FromBullet(place.getOrigin() - place.getBasis() * centre));
    body->nextMove.reset();
    if (!isMoving()) return;
    body->velocity = velocity = FromBullet(solid->getLinearVelocity());
    body->angularVelocity = angularVelocity = FromBullet(solid->getAngularVelocity());
}

// Works out afresh which collider belongs to which body, then replaces only the solids whose owner
// or colliders differ. The others keep their contacts, constraints and sleep.
void BodyWorld::Simulation::Regroup() {
    struct Group {
        Component* owner;
        RigidBody* body;
        std::vector<Collider*> colliders;
    };
    std::vector<Group> groups;
    for (RigidBody* body : bodies) groups.push_back({body, body, {}});
    for (Collider* collider : colliders) {
        const RigidBody* body = FindBody(&collider->object());
        const auto group = std::ranges::find(groups, body, &Group::body);
        // The check for a body is needed: a search for none would find the group of an earlier
        // fixed collider and join the two.
        if (body && group != groups.end())
            group->colliders.push_back(collider);
        else
            groups.push_back({collider, nullptr, {collider}});
    }

    Discard([&](const Solid& solid) {
        return std::ranges::none_of(groups, [&](const Group& group) {
            return group.owner == &solid.owner && group.colliders == solid.colliders;
        });
    });
    for (Group& group : groups) {
        if (Find(group.owner)) continue;
        solids.push_back(std::make_unique<Solid>(*group.owner, group.body, std::move(group.colliders)));
        solids.back()->solid->setUserIndex(++solidsMade);
    }
    // The sort is stable, so solids of equal depth keep their order.
    std::ranges::stable_sort(solids, {}, [](const auto& solid) { return Depth(solid->owner.object()); });
}

BodyWorld::Simulation::Solid* BodyWorld::Simulation::Find(const Component* owner) const {
    const auto found = std::ranges::find(solids, owner, [](const auto& solid) { return &solid->owner; });
    return found == solids.end() ? nullptr : found->get();
}

// Passes over ties that hold already and those with a body missing; the latter get another try
// when something next becomes active or inactive.
void BodyWorld::Simulation::Tighten() {
    for (Tie& tie : ties) {
        if (tie.constraint) continue;
        const Joint& joint = *tie.joint;
        const Solid* own = Find(joint.object().Find<RigidBody>());
        const Solid* other = Find(joint.connected);
        if (!own || !other) continue;
        // Both frames are counted from the centres of mass, not from the objects' origins. With
        // its own centre at (0, -0.5, 0), the joint lies at (0, 0.5, 0) on the solid.
        tie.constraint = joint.MakeConstraint(
            {*own->solid, *other->solid, btTransform(btQuaternion::getIdentity(), -own->centre),
             btTransform(ToBullet(joint.rest), ToBullet(joint.anchor) - other->centre)});
        // The last argument turns off collisions between the two bodies.
        world.addConstraint(tie.constraint->constraint.get(), true);
    }
}

void BodyWorld::Simulation::Loosen(Tie& tie) {
    if (!tie.constraint) return;
    world.removeConstraint(tie.constraint->constraint.get());
    tie.constraint.reset();
}

// Constraints refer to both bodies, so they go before the solid does. Their ties remain, and
// Tighten can make new constraints once the solid has been replaced.
void BodyWorld::Simulation::Discard(const std::function<bool(const Solid&)>& isMeant) {
    std::erase_if(solids, [&](const auto& solid) {
        if (!isMeant(*solid)) return false;
        for (Tie& tie : ties)
            if (tie.constraint && (&tie.constraint->constraint->getRigidBodyA() == solid->solid.get() ||
                                   &tie.constraint->constraint->getRigidBodyB() == solid->solid.get()))
                Loosen(tie);
        world.removeRigidBody(solid->solid.get());
        return true;
    });
}

// Takes out the whole solid even if the component is just one of its colliders, so that no solid
// keeps a pointer to it. What is still active gets a new solid in the next step.
void BodyWorld::Simulation::Discard(const Component& component) {
    hasChanged = true;
    Discard([&](const Solid& solid) {
        return &solid.owner == &component ||
               std::ranges::find(solid.colliders, &component) != solid.colliders.end();
    });
}

void BodyWorld::Simulation::Step() {
    // Cleared before the work begins, so that changes made by touch handlers at the end count for
    // the next step.
    bool hasNews = std::exchange(hasChanged, false);
    if (hasNews) {
        Regroup();
        Tighten();
    }
    for (const auto& solid : solids) {
        const bool isNews = solid->TakeFromObject();
        UpdateLayer(*solid);
        // The world renews only the boxes of what is awake, so a fixed or sleeping solid that was
        // moved would still collide at its old place.
        if (isNews) world.updateSingleAabb(solid->solid.get());
        hasNews |= isNews;
    }
    if (hasNews)
        for (const auto& solid : solids) solid->solid->activate();  // what lay still may have lost its hold

    const auto before = std::exchange(contacts, {});
    Simulate();
    // Parents come before the objects below them, so a child's place is written after its parent's
    // has changed.
    for (const auto& solid : solids) solid->GiveToObject();
    for (const auto& solid : solids) solid->matrix = solid->owner.object().transform.matrix();
    Report(before);
}

// Bullet reads the layer bits when a body is added, so a change means taking it out and adding it
// again. Layer 3 becomes the bit 8. A layer outside 0 to 31 makes at() throw.
void BodyWorld::Simulation::UpdateLayer(Solid& solid) {
    const int layer = solid.owner.object().layer;
    const uint32_t layersHit = settings.layersHit.at(layer);
    if (layer == solid.layer && layersHit == solid.layersHit) return;
    if (solid.layer >= 0) world.removeRigidBody(solid.solid.get());
    solid.layer = layer;
    solid.layersHit = layersHit;
    world.addRigidBody(solid.solid.get(), static_cast<int>(1u << layer), static_cast<int>(layersHit));
}

// At 60 m/s a body covers 1 m in a step; with a thickness of 0.3 m that gives 2 / 0.3 = 6.7, hence
// 7 parts of about 0.14 m. The fastest body in relation to its thickness decides for all.
void BodyWorld::Simulation::Simulate() {
    float parts = minParts;
    for (const auto& solid : solids) {
        if (!solid->isMoving()) continue;
        // Adding a body to the world gives it the world's own gravity, so this has to come after
        // UpdateLayer. Set in every step, it also follows changes to the settings.
        solid->solid->setGravity(ToBullet(solid->body->hasGravity ? settings.gravity : Vector3(0)));
        const float distance = glm::length(solid->body->velocity) * Clock::fixedStepFloat;
        if (solid->thickness > 0) parts = std::max(parts, std::ceil(2 * distance / solid->thickness));
    }
    // The limit applies before the conversion, so that a huge speed cannot overflow the int.
    const int count = static_cast<int>(std::min<float>(parts, maxParts));
    for (int part = 1; part <= count; ++part) {
        for (const auto& solid : solids) {
            if (!solid->body || !solid->body->nextMove) continue;
            // The object stays where it was until GiveToObject, so all parts measure from the same
            // start; with 4 parts the factors are 0.25, 0.5, 0.75 and 1.
            const Transform& from = solid->owner.object().transform;
            const auto& move = *solid->body->nextMove;
            const float factor = static_cast<float>(part) / static_cast<float>(count);
            solid->PlaceAt(Lerp(from.position(), move.position, factor),
                           Slerp(from.rotation(), move.rotation, factor));
        }
        // With 0 as the number of substeps, Bullet computes exactly one step of the given length
        // and does not interpolate.
        world.stepSimulation(Clock::fixedStepFloat / static_cast<float>(count), 0);
        CollectContacts();
    }
}

// Adds the pairs that touch after this part. A pair may have several manifolds, one for each pair
// of shapes, whose points are joined in one contact.
void BodyWorld::Simulation::CollectContacts() {
    const auto known = static_cast<ptrdiff_t>(contacts.size());  // from earlier parts of this step
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0) continue;
        const btCollisionObject* touching[] = {manifold.getBody0(), manifold.getBody1()};
        if (touching[0]->getUserIndex() > touching[1]->getUserIndex()) std::swap(touching[0], touching[1]);
        const auto& first = *static_cast<const Solid*>(touching[0]->getUserPointer());
        const auto& second = *static_cast<const Solid*>(touching[1]->getUserPointer());

        auto contact = std::ranges::find_if(
            contacts, [&](const Contact& other) { return other.isBetween(&first.owner, &second.owner); });
        // A pair known from an earlier part keeps the points of its first touch. A pair not found
        // has the index contacts.size(), which is never below known, and so passes.
        if (contact - contacts.begin() < known) continue;
        if (contact == contacts.end()) {
            contacts.push_back({first.owner, second.owner, {}, second.velocityBefore - first.velocityBefore});
            contact = std::prev(contacts.end());
        }
        for (int point = 0; point < manifold.getNumContacts(); ++point)
            contact->points.push_back(FromBullet(manifold.getContactPoint(point).getPositionWorldOnB()));
    }
}

// What one body hears of a contact.
struct BodyWorld::Simulation::Call {
    Ref<RigidBody> body;
    bool isEnd;
    RigidBody::Touch touch;
};

// Makes one call for each side that is a body; a fixed collider hears nothing. The end of a touch
// names only the other object, without points or velocity.
void BodyWorld::Simulation::AddCalls(std::vector<Call>& calls, const Contact& contact, bool isEnd) {
    for (const bool isFirst : {true, false}) {
        auto* body = dynamic_cast<RigidBody*>((isFirst ? contact.first : contact.second).get());
        if (!body) continue;
        RigidBody::Touch& touch = calls.emplace_back(body, isEnd).touch;
        if (const Component* other = isFirst ? contact.second : contact.first) touch.other = other->object();
        if (isEnd) continue;
        touch.points = contact.points;
        // Each body gets the other's velocity as seen from itself, hence the opposite sign for the
        // second.
        touch.relativeVelocity = isFirst ? contact.relativeVelocity : -contact.relativeVelocity;
    }
}

// A pair that touches in steps 1 to 3 gives onTouch in step 1 and onTouchEnd in step 4, and
// nothing between.
void BodyWorld::Simulation::Report(const std::vector<Contact>& before) const {
    const auto isIn = [](const std::vector<Contact>& all, const Contact& contact) {
        return std::ranges::any_of(
            all, [&](const Contact& other) { return other.isBetween(contact.first, contact.second); });
    };
    std::vector<Call> calls;  // all of them first, since handlers may change everything
    for (const Contact& contact : before)
        if (!isIn(contacts, contact)) AddCalls(calls, contact, true);
    for (const Contact& contact : contacts)
        if (!isIn(before, contact)) AddCalls(calls, contact, false);

    for (const Call& call : calls) {
        // An earlier handler may have removed or deactivated this body.
        if (!call.body || !call.body->isActive()) continue;
        // An exception from one handler is logged and does not keep the others from being called.
        try {
            (call.isEnd ? call.body->onTouchEnd : call.body->onTouch)(call.touch);
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

// --- The components

BodyWorld::BodyWorld() : simulation(std::make_unique<Simulation>(*this)) {
    layersHit.fill(~0u);
}

// Stands here because unique_ptr can destroy the Simulation only where its definition is known.
BodyWorld::~BodyWorld() = default;

void BodyWorld::OnCreate() {
    Application::Current().loop.AddWork(FrameLoop::Phase::Bodies, [this] { simulation->Step(); });
}

// Sets both directions, since Bullet lets two solids touch only if each one's mask holds the
// other's layer. Parting layers 2 and 5 clears bit 5 in entry 2 and bit 2 in entry 5. UpdateLayer
// takes it over in the next step.
void BodyWorld::SetColliding(int layer, int otherLayer, bool isColliding) {
    for (const auto& [one, other] : {std::pair(layer, otherLayer), std::pair(otherLayer, layer)})
        layersHit.at(one) =
            isColliding ? layersHit.at(one) | 1u << other : layersHit.at(one) & ~(1u << other);
}

// Only notes the move; the next step carries it out. A second call before then replaces the first.
void RigidBody::MoveTo(const Vector3& position, const Quaternion& rotation, const Vector3& touchVelocity) {
    nextMove = {position, rotation};
    velocity = touchVelocity;
}

void RigidBody::OnShow() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    simulation.bodies.push_back(this);
    simulation.hasChanged = true;
}

// Colliders that are still active are grouped anew in the next step. Velocities and a pending move
// are dropped, so that the body starts at rest when it becomes active again.
void RigidBody::OnHide() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    std::erase(simulation.bodies, this);
    simulation.Discard(*this);
    velocity = angularVelocity = Vector3(0);
    nextMove.reset();
}

void Collider::OnShow() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    simulation.colliders.push_back(this);
    simulation.hasChanged = true;
}

void Collider::OnHide() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    std::erase(simulation.colliders, this);
    simulation.Discard(*this);
}

// The solid has its own copy of the old heights, so it is discarded and made again in the next
// step.
void HeightCollider::SetHeights(std::vector<float> newHeights, size_t newColumns, const Vector2& newSpacing) {
    heights = std::move(newHeights);
    columns = newColumns;
    spacing = newSpacing;
    Service<BodyWorld>().simulation->Discard(*this);
}

// The search starts at the parent, so it does not find the body on the joint's own object. A
// connected body must be set or found, as its transform is read at once. With the other at (0, 1,
// 0), unturned, and this object at (0, 2, 0), the anchor is (0, 1, 0).
void Joint::OnCreate() {
    if (const SceneObject* above = object().parent(); !connected && above)
        connected = above->FindInParents<RigidBody>();
    const Transform& own = object().transform;
    const Transform& other = connected->object().transform;
    const Quaternion inverse = glm::inverse(other.rotation());
    anchor = inverse * (own.position() - other.position());
    rest = inverse * own.rotation();
}

void Joint::OnShow() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    simulation.ties.push_back({this, nullptr});
    simulation.hasChanged = true;
}

// Relies on the tie that OnShow added. The constraint has to leave the world before the tie that
// owns it is erased.
void Joint::OnHide() {
    BodyWorld::Simulation& simulation = *Service<BodyWorld>().simulation;
    const auto tie = std::ranges::find(simulation.ties, this, &BodyWorld::Simulation::Tie::joint);
    simulation.Loosen(*tie);
    simulation.ties.erase(tie);
}

}  // namespace Engine
