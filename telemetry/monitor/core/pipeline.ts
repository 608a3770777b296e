type Middleware<Value> = (value: Value, next: () => unknown) => unknown;

/** Steps that a record goes through, each of which decides whether the next is taken. */
export class MiddlewarePipeline<Value> {
  readonly middlewares: Middleware<Value>[];

  constructor(...middlewares: Middleware<Value>[]) {
    this.middlewares = middlewares;
  }

  /** The last step stays the last. */
  use(...middlewares: Middleware<Value>[]): this {
    this.middlewares.splice(-1, 0, ...middlewares);
    return this;
  }

  /** The answer of the first step, or an error where one failed. */
  invoke(value: Value): unknown {
    const run = (index: number): unknown => {
      let isCalled = false;
      const next = () => {
        if (isCalled) return new Error("next was called twice");
        isCalled = true;
        return run(index + 1);
      };
      try {
        return this.middlewares[index]?.(value, next);
      } catch (error) {
        return error instanceof Error ? error : new Error(String(error));
      }
    };
    return run(0);
  }
}
