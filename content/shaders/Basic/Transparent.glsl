// A picture as it is, on a mesh.
