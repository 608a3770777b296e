/** Stands where a page is still to come. */
export function PlaceholderPage({ name }: { name: string }) {
  return (
    <div className="flex size-full min-h-40 items-center justify-center">
      <h1 className="font-medium text-2xl text-foreground-tertiary">{name}</h1>
    </div>
  );
}
