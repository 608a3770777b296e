import { createRoot } from "react-dom/client";

const root = document.getElementById("root");
if (!root) throw new Error('The start page has no element "root".');
createRoot(root).render(<h1>Lumora</h1>);
