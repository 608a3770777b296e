/** Set once the guide to the campaigns has been dismissed or used. */
const VISITED = "first_visit_cny_guide";
/** Of an earlier campaign. */
const OUTDATED = "first_visit_christmas_guide";

export function isFirstVisit(): boolean {
  localStorage.removeItem(OUTDATED);
  return localStorage.getItem(VISITED) === null;
}

export function endFirstVisit(): void {
  try {
    localStorage.setItem(VISITED, "true");
  } catch (error) {
    console.error("Error writing to localStorage:", error);
  }
}
