/*
 * Builds a hanging column of bodies joined by hinges, with a link between neighbours and an
 * optional pendant at the end. A change of size destroys the column and clones a new one from the
 * models, and each frame the links and pendant are laid over the places to which physics has moved
 * the nodes. Outside play mode all nodes are kinematic; in play the top one stays so and carries
 * the rest.
 */
#include "hazards/zones/Chain.h"

COMPONENT(Chain, ResizableObject, ChainNodeModel, ChainLinkModel, (Pendant, OptionalReference), SpaceBetweenChainNodes)

void Chain::InitializeSync(bool inPlayMode) {
    ResizableObject::InitializeSync(inPlayMode);
    _swings = inPlayMode;
    SetBodyTypes();
}

void Chain::OnSizeChanged() {
    ResizableObject::OnSizeChanged();
    for (Rigidbody* node : std::exchange(_chainNodes, {})) Destroy(&node->Node());
    for (SceneObject* link : std::exchange(_chainLinks, {})) Destroy(link);
    if (SpaceBetweenChainNodes <= 0) return Log::WarningOnce("the chain {} has no space between nodes", TemplateId);

    // Rounded down: a height of 90 with a spacing of 20 gives 4 nodes, at heights 45, 25, 5 and
    // -15, and 3 links.
    int count = int(Size().y / SpaceBetweenChainNodes);
    for (int i = 0; i < count; ++i) AddNode();
    for (int i = 1; i < count; ++i)
        _chainLinks.emplace_back(Clone(ChainLinkModel.Get(), ChainNodeModel->Node().Parent()))->SetActive(true);
    SetBodyTypes();  // a selector sizes its chain after it has been initialised
    UpdateLinks();
}

void Chain::AddNode() {
    Rigidbody* body = Clone(ChainNodeModel, ChainNodeModel->Node().Parent());
    SceneObject& node = body->Node();
    node.SetLocalPosition(Vector2(0, Size().y / 2 - SpaceBetweenChainNodes * float(_chainNodes.size())));
    node.SetActive(true);
    if (!_chainNodes.empty())
        node.Add<HingeJoint>([&](HingeJoint& hinge) {
            hinge.SetConnectedBody(_chainNodes.back());
            // The joint sits at the top of this node's circle, on the side of the node above.
            hinge.SetAnchor({0, node.Get<CircleCollider>()->Radius()});
        });
    _chainNodes.emplace_back(body);
}

void Chain::SetBodyTypes() {
    for (size_t i = 0; i < _chainNodes.size(); ++i)
        _chainNodes[i]->SetType(_swings && i > 0 ? BodyType::Dynamic : BodyType::Kinematic);
}

void Chain::UpdateLinks() {
    for (size_t i = 0; i < _chainLinks.size(); ++i) {
        Vector2 upper = _chainNodes[i]->Node().Position(), lower = _chainNodes[i + 1]->Node().Position();
        _chainLinks[i]->SetPosition((upper + lower) / 2.f);
        _chainLinks[i]->SetUp(upper - lower);
    }
    // A single node has no link to take a rotation from, so the pendant is then left as it is.
    if (!Pendant || _chainLinks.empty()) return;
    Pendant->SetPosition(_chainNodes.back()->Node().Position());
    Pendant->SetRotation(_chainLinks.back()->Rotation());
}
