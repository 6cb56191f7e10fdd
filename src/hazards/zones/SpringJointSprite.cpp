/*
 * Each frame lays a picture along a spring by turning and scaling its object to the span between
 * the two anchors.
 */
#include "hazards/zones/SpringJointSprite.h"

COMPONENT(SpringJointSprite, Component, Joint, SpriteAngleDeg, SpriteLength, StretchVector)

void SpringJointSprite::OnFrame() {
    Vector2 span = Span();
    Node().SetRotation(SignedAngle({1, 0}, span) - SpriteAngleDeg);
    float stretch = glm::length(span) / SpriteLength;
    // A stretch of 1.5 with a StretchVector of {0, 1} gives a scale of {1, 1.5}.
    Node().SetLocalScale(Vector3(stretch * StretchVector + 1.f - StretchVector, 1));
}
